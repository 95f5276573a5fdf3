/** Leads from a part of the square back to where it was opened. */
export const BackToSquare = ({
  label = '广场',
  onClick,
}: {
  label?: string;
  onClick: () => void;
}) => (
  <button type="button" className="btn-icon" onClick={onClick}>
    ← {label}
  </button>
);
