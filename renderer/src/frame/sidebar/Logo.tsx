/**
 * Draws the mark and the product name, whose letters are animated one after another.
 */
const NAME = 'Vondrel';

/** The logo shows twelve palaces around the pole star. */
export function Logo() {
  // Delays grow by 0.09 s per letter, from 0.05 s to 0.59 s for the seventh. The label gives the
  // split letters one accessible name.
  return (
    <div className="logo">
      <svg className="logo-mark" viewBox="0 0 32 32" aria-hidden="true">
        <circle cx="16" cy="16" r="12.75" pathLength="120" />
        <path d="M16 6.6c.9 5.9 3.5 8.5 9.4 9.4-5.9.9-8.5 3.5-9.4 9.4-.9-5.9-3.5-8.5-9.4-9.4 5.9-.9 8.5-3.5 9.4-9.4Z" />
      </svg>
      <span className="logo-name" role="img" aria-label={NAME}>
        {NAME.split('').map((char, index) => (
          <span key={index} style={{ animationDelay: `${(0.05 + 0.09 * index).toFixed(2)}s` }}>
            {char}
          </span>
        ))}
      </span>
    </div>
  );
}
