export const ToolSeparator = () => (
  <div className="ToolSeparator">
    <div className="separator-line" />
  </div>
);
