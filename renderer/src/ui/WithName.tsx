interface WithNameProps {
  text: string;
  /** Of a person; in traditional characters, too, it stays as it was typed. */
  name: string | undefined;
}

/** A text that holds the name of a person. */
export function WithName({ text, name }: WithNameProps) {
  const at = name ? text.indexOf(name) : -1;
  if (!name || at < 0) return text;
  return (
    <>
      {text.slice(0, at)}
      <span translate="no">{name}</span>
      {text.slice(at + name.length)}
    </>
  );
}
