export const NotFoundElementModal = () => (
  <div className="NotFoundElementModal">
    <h2>This element could not be found</h2>
    <p>Sorry, the element you're trying to view no longer exists.</p>
  </div>
);
