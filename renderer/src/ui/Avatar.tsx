import './Avatar.css';

/** Somebody's first character in a circle that grows with the text around it. */
export function Avatar({ name }: { name: string }) {
  return (
    <span className="avatar" aria-hidden="true">
      <span>{Array.from(name.trim())[0]}</span>
    </span>
  );
}
