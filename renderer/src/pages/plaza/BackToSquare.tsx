/** Returns from a part of the square to the page that opened it. */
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
