import { isRecord } from './isRecord';

/**
 * Reads a part of a reply of the online service: returns it in its declared form, or throws a
 * `Misfit`. Records and lists are corrected in place, because a reply may hold 64 MB of notes.
 */
export type Form<Value> = (value: unknown) => Value;

/** `type Topic = Formed<typeof topic>` */
export type Formed<AnyForm> = AnyForm extends Form<infer Value> ? Value : never;

type Fields = Record<string, Form<unknown>>;
type RecordOf<F extends Fields> = Plain<
  {
    [Name in keyof F as undefined extends Formed<F[Name]> ? never : Name]: Formed<F[Name]>;
  } & {
    [Name in keyof F as undefined extends Formed<F[Name]> ? Name : never]?: Formed<F[Name]>;
  }
>;
/** With it, editors and errors show the members instead of their forms. */
type Plain<Value> = { [Name in keyof Value]: Value[Name] };

/** Its message says for the log which value it is and what it should have been. */
class Misfit extends Error {}

function misfit(wanted: string): never {
  throw new Misfit(`不是${wanted}`);
}

/** For replies that nobody reads. */
export const anything: Form<unknown> = (value) => value;

/** Numbers also arrive as text, such as "12.50". */
export const number: Form<number> = (value) => {
  const read = typeof value === 'string' && value.trim() !== '' ? Number(value) : value;
  return typeof read === 'number' && Number.isFinite(read) ? read : misfit('数字');
};

export const text: Form<string> = (value) =>
  typeof value === 'string' ? value : typeof value === 'number' ? String(value) : misfit('文字');

/** A text that identifies something, so it is never empty. */
export const key: Form<string> = (value) => text(value) || misfit('编号');

/** Stays as it was sent: as numbers, long ids would lose their last digits. */
export const id: Form<number | string> = (value) =>
  typeof value === 'number' ? value : key(value);

export const flag: Form<boolean> = (value) =>
  value === true || value === false ? value : number(value) !== 0;

export const oneOf =
  <const Value>(...values: Value[]): Form<Value> =>
  (value) =>
    values.find((one) => one === value) ?? misfit(values.join('、'));

/**
 * May be missing, but has to fit if it is there. For values whose absence tells the user something,
 * such as an amount of coins. `none` stands for a missing one.
 */
export const ifGiven =
  <Value, None = undefined>(form: Form<Value>, none?: None): Form<NoInfer<Value | None>> =>
  (value) => {
    if (value === undefined || value === null) return none as None;
    try {
      return form(value);
    } catch (failure) {
      // Some services send an empty text for null.
      if (value === '') return none as None;
      throw failure;
    }
  };

/** For lists and records that must not be read as empty if they are missing. */
export const given =
  <Value>(form: Form<Value>): Form<Value> =>
  (value) =>
    value === undefined || value === null ? misfit('数据') : form(value);

/** May be missing, and counts as missing if it doesn't fit. For what pages can do without. */
export function optional<Value, None = undefined>(
  form: Form<Value>,
  none?: None,
): Form<NoInfer<Value | None>> {
  const given = ifGiven(form, none);
  return (value) => {
    try {
      return given(value);
    } catch {
      return none as None;
    }
  };
}

/** Text that is only shown; empty if it is missing. */
export const words: Form<string> = optional(text, '');

function readAt(
  whole: Record<string | number, unknown>,
  place: string | number,
  form: Form<unknown>,
) {
  const sent = whole[place];
  try {
    const read = form(sent);
    if (read !== sent) whole[place] = read;
  } catch (failure) {
    throw new Misfit(`${place} ${(failure as Misfit).message}`);
  }
}

const objectOf = (value: unknown) => (isRecord(value) ? value : misfit('一组数据'));

const arrayOf = (value: unknown): unknown[] => (Array.isArray(value) ? value : misfit('列表'));

/**
 * Fields that are not declared stay as they are. A missing record is read as one without fields, so
 * it only fails if one of them has to be there.
 */
export function record<F extends Fields>(fields: F): Form<RecordOf<F>> {
  const declared = Object.entries(fields);
  return (value) => {
    const read = objectOf(value ?? {});
    for (const [name, form] of declared) readAt(read, name, form);
    return read as RecordOf<F>;
  };
}

/** Values of one form, under names that the service chooses. */
export const recordOf =
  <Value>(form: Form<Value>): Form<Record<string, Value>> =>
  (value) => {
    const read = objectOf(value);
    for (const name of Object.keys(read)) readAt(read, name, form);
    return read as Record<string, Value>;
  };

/**
 * Every row has to fit. For lists from which something is added up or decided. Many services leave
 * out an empty list, so a missing one is read as empty.
 */
export function list<Row>(row: Form<Row>): Form<Row[]> {
  const present = given(row);
  return (value) => {
    const read = arrayOf(value ?? []);
    for (const place of read.keys()) readAt(read as never, place, present);
    return read as Row[];
  };
}

/** Leaves out rows that don't fit, unless none is left. For lists that are only shown. */
export const rows =
  <Row>(row: Form<Row>): Form<Row[]> =>
  (value) => {
    const sent = arrayOf(value ?? []);
    const readable = optional(row);
    const read = sent.map((one) => readable(one)).filter((one) => one !== undefined);
    return read.length > 0 ? read : list(row)(sent);
  };
