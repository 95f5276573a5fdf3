/** A column as the schema text declares it; older files get the columns that they lack. */

export interface SchemaColumn {
  name: string;
  /** The whole declaration, without comments. */
  definition: string;
}

export interface ColumnPlan {
  adds: string[];
  skipped: { table: string; column: string; reason: string }[];
}

const CREATE_TABLE = /create\s+table\s+if\s+not\s+exists\s+(["`[]?\w+["`\]]?)\s*\(/gi;
const TABLE_CONSTRAINT = /^(primary|unique|foreign|constraint|check|key|index)\b/i;

export function planColumnAdds(
  ddl: string,
  existing: (table: string) => string[] | undefined,
): ColumnPlan {
  const plan: ColumnPlan = { adds: [], skipped: [] };
  for (const [table, columns] of parseSchemaColumns(ddl)) {
    const present = existing(table);
    if (!present) continue;
    for (const { name, definition } of columns) {
      if (present.includes(name)) continue;
      const reason = whyNotAddable(definition.toLowerCase());
      if (reason) plan.skipped.push({ table, column: name, reason });
      else plan.adds.push(`alter table ${table} add column ${definition}`);
    }
  }
  return plan;
}

function whyNotAddable(definition: string): string | undefined {
  if (/\bprimary\s+key\b/.test(definition)) return '主键列无法用 alter table 追加';
  if (/\bnot\s+null\b/.test(definition) && !/\bdefault\b/.test(definition)) {
    return 'not null 且无常量默认值，SQLite 不允许 alter table 追加';
  }
  return undefined;
}

export function parseSchemaColumns(ddl: string): Map<string, SchemaColumn[]> {
  const tables = new Map<string, SchemaColumn[]>();
  for (const { table, body } of tableBodies(stripComments(ddl))) {
    const items = splitAtCommas(body).filter((item) => item && !TABLE_CONSTRAINT.test(item));
    tables.set(
      table,
      items.map((item) => ({ name: unquote(item.split(/\s/, 1)[0] ?? ''), definition: item })),
    );
  }
  return tables;
}

function tableBodies(ddl: string): { table: string; body: string }[] {
  const bodies: { table: string; body: string }[] = [];
  const pattern = new RegExp(CREATE_TABLE);
  for (let found = pattern.exec(ddl); found; found = pattern.exec(ddl)) {
    const start = pattern.lastIndex;
    let depth = 1;
    let end = start;
    for (; end < ddl.length; end++) {
      const char = ddl[end];
      if (char === "'") end = endOfQuote(ddl, end);
      else if (char === '(') depth++;
      else if (char === ')' && --depth === 0) break;
    }
    bodies.push({ table: unquote(found[1] ?? ''), body: ddl.slice(start, end) });
    pattern.lastIndex = end;
  }
  return bodies;
}

function splitAtCommas(body: string): string[] {
  const items: string[] = [];
  let depth = 0;
  let start = 0;
  for (let at = 0; at < body.length; at++) {
    const char = body[at];
    if (char === "'") at = endOfQuote(body, at);
    else if (char === '(') depth++;
    else if (char === ')') depth--;
    else if (char === ',' && depth === 0) {
      items.push(body.slice(start, at).trim());
      start = at + 1;
    }
  }
  items.push(body.slice(start).trim());
  return items;
}

function endOfQuote(text: string, start: number): number {
  const end = text.indexOf("'", start + 1);
  return end < 0 ? text.length : end;
}

/** Quoted text comes first in the pattern, so that a comment mark inside it is no comment. */
function stripComments(ddl: string): string {
  return ddl.replace(
    /('[^']*'|"[^"]*")|--[^\n]*|\/\*[\s\S]*?\*\//g,
    (_, quoted?: string) => quoted ?? '',
  );
}

function unquote(name: string): string {
  return name.replace(/^["`[](.*)["`\]]$/, '$1');
}
