import { startService } from './service';
import { openTerminals } from './terminals';

const [folder, port] = process.argv.slice(2);

// The application still has last things to send after Ctrl+C.
process.on('SIGINT', () => {});

const terminals = openTerminals(() => process.exit(0));
const { db } = await startService({
  folder,
  port: Number(port),
  print: terminals.print,
  before: terminals.connect,
});
process.on('exit', () => db.close());
