/*
 * Reads a request into one plain object. The body is collected up to a limit, then parsed as a
 * form or as JSON by its content type, and laid over the query, so a body value replaces a query
 * value of the same name.
 */
import type { IncomingMessage } from 'node:http';
import { Refusal } from './subject';

const LARGEST = 64 * 1024 * 1024;

/** Joins the query and the body of a request into one record. */
export async function inputOf(request: IncomingMessage, url: URL): Promise<object> {
  const query = Object.fromEntries(url.searchParams);
  const chunks: Buffer[] = [];
  let size = 0;
  for await (const chunk of request as AsyncIterable<Buffer>) {
    size += chunk.length;
    // Checked while reading and before the chunk is kept, so a body without a declared length is
    // limited too.
    if (size > LARGEST) throw new Refusal('内容过大', 413);
    chunks.push(chunk);
  }
  if (size === 0) return query;
  const body = Buffer.concat(chunks);
  const type = request.headers['content-type'] ?? '';
  if (type.startsWith('multipart/form-data')) return { ...query, ...(await formOf(body, type)) };
  try {
    // Any type other than a form is parsed as JSON, and a parse failure becomes a 400.
    return { ...query, ...(JSON.parse(body.toString('utf8')) as object) };
  } catch {
    throw new Refusal('请求格式有误', 400);
  }
}

/** Files of a form as `FormFile` describes them. */
async function formOf(body: Buffer, type: string): Promise<object> {
  const form = await new Response(new Uint8Array(body), {
    headers: { 'Content-Type': type },
  }).formData();
  const parts: Record<string, unknown> = {};
  // A name that occurs twice keeps its last part.
  for (const [name, part] of form) {
    parts[name] =
      typeof part === 'string'
        ? part
        : { name: part.name, type: part.type, bytes: new Uint8Array(await part.arrayBuffer()) };
  }
  return parts;
}
