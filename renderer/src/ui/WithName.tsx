interface WithNameProps {
  text: string;
  /** The name of a person. It is not converted to traditional characters. */
  name: string | undefined;
}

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
