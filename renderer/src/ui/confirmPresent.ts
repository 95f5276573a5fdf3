/**
 * Asks a question whose text tells what is stored, and asks again if that has changed meanwhile, for
 * example in another window. `read` returns the present text.
 */
export async function confirmPresent(
  question: string,
  read: () => Promise<string>,
  ask: (question: string) => Promise<boolean>,
): Promise<boolean> {
  if (!(await ask(question))) return false;
  const present = await read();
  return present === question || confirmPresent(present, read, ask);
}
