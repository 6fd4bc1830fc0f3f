export const NoModalComponentElementModal = () => (
  <div className="NoModalComponentElementModal">
    <h2>This element cannot be displayed in full screen</h2>
    <p>Sorry, the element you're trying to view cannot be displayed in full screen at this time.</p>
  </div>
);
