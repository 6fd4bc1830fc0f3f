/** A link that leaves a half-filled form as it is. */
export const NewWindowLink = ({ href, children }: { href: string; children: string }) => (
  <a href={href} target="_blank" rel="noopener noreferrer">
    {children}
  </a>
);
