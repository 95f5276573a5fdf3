interface WithNamesProps {
  text: string;
  names: readonly (string | undefined)[];
}

/** A text in which the names of persons stay as they were typed, also in traditional characters. */
export function WithNames({ text, names: [name, ...others] }: WithNamesProps) {
  const at = name ? text.indexOf(name) : -1;
  if (!name || at < 0) return others.length > 0 ? <WithNames text={text} names={others} /> : text;
  return (
    <>
      <WithNames text={text.slice(0, at)} names={others} />
      <span translate="no">{name}</span>
      <WithNames text={text.slice(at + name.length)} names={others} />
    </>
  );
}
