/** Settings as stored: key to text. A key that was never set is absent. */
type Stored = Readonly<Record<string, string | undefined>>;

/** How the text that is stored under one key is read. */
export interface Setting<Value = unknown> {
  readonly read: (stored: string | undefined) => Value;
  /** The possible values, in the order in which the settings page offers them. */
  readonly values?: readonly Value[];
  /** An older key, which is read while this one is absent. */
  readonly older?: string;
}

/** On unless it was switched off. */
export const on: Setting<boolean> = { read: (stored) => stored !== '0' };
/** Off unless it was switched on. */
export const off: Setting<boolean> = { read: (stored) => stored === '1' };
/** On by default. Once something is stored, only "1" means on. */
export const placed: Setting<boolean> = { read: (stored = '1') => stored === '1' };

/** One of `values`; any other stored text gives `usual`. */
export function choice<const Value extends string>(
  values: readonly [Value, ...Value[]],
  usual: Value = values[0],
): Setting<Value> & { readonly values: readonly Value[] } {
  return { values, read: (stored) => values.find((value) => value === stored) ?? usual };
}

type Keyed = Setting & { readonly key: string };

/** The values of a tree of settings, in the same shape. */
export type ValuesOf<Tree> =
  Tree extends Setting<infer Value>
    ? Value
    : { -readonly [Name in keyof Tree]: ValuesOf<Tree[Name]> };

type LeafOf<Tree> = Tree extends Keyed
  ? Tree
  : Tree extends object
    ? LeafOf<Tree[keyof Tree]>
    : never;
type Indexed<Leaf extends Keyed> = { readonly [One in Leaf as One['key']]: One };

/** The settings of a tree by the keys under which they are stored. */
export type ByKey<Tree> = LeafOf<Tree> extends infer Leaf extends Keyed ? Indexed<Leaf> : never;

export function readValue<Value>(settings: Stored, key: string, setting: Setting<Value>): Value {
  return setting.read(settings[key] ?? (setting.older && settings[setting.older]));
}

const isLeaf = (node: object): node is Keyed => 'key' in node;

export function valuesOf<Tree extends object>(tree: Tree, settings: Stored): ValuesOf<Tree> {
  const read = (node: object): unknown =>
    isLeaf(node)
      ? readValue(settings, node.key, node)
      : Object.fromEntries(Object.entries(node).map(([name, part]) => [name, read(part)]));
  return read(tree) as ValuesOf<Tree>;
}

export function byKey<Tree extends object>(tree: Tree): ByKey<Tree> {
  const leaves = (node: object): Keyed[] =>
    isLeaf(node) ? [node] : Object.values(node).flatMap(leaves);
  return Object.fromEntries(leaves(tree).map((leaf) => [leaf.key, leaf])) as ByKey<Tree>;
}
