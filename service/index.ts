import { fileURLToPath } from 'node:url';
import { sendRelease } from './releases';
import { startService } from './service';
import { openTerminals } from './terminals';

const [folder, port] = process.argv.slice(2);

// Ctrl+C must not end the service, because the application still sends its last requests.
process.on('SIGINT', () => {});

const releases = fileURLToPath(new URL('../../release', import.meta.url));
const terminals = openTerminals(() => process.exit(0));
const { db } = await startService({
  folder,
  port: Number(port),
  print: terminals.print,
  before: (request, response) =>
    terminals.connect(request, response) || sendRelease(releases, request, response),
});
process.on('exit', () => db.close());
