/*
 * Feeds `Devtools` one chunk of three messages, of which the first two fail and the third answers
 * a pending command.
 */
import { PassThrough } from 'node:stream';
import { expect, test, vi } from 'vitest';
import { Devtools } from './devtools';

test('a message that fails does not lose the others that arrived with it', async () => {
  const logged = vi.spyOn(console, 'error').mockReturnValue();
  const input = new PassThrough();
  const devtools = new Devtools(new PassThrough(), input, () => {
    throw new Error('a failing listener');
  });
  const answer = devtools.send('Browser.getVersion');
  input.write('{"method":"first"}\0{broken\0{"id":1,"result":"甲"}\0');
  expect(await answer).toBe('甲');
  // One error comes from the throwing listener, the other from parsing `{broken`.
  expect(logged).toHaveBeenCalledTimes(2);
});
