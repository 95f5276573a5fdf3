import { randomInt, randomUUID } from 'node:crypto';
import { Refusal } from './subject';

const VALID_MS = 5 * 60_000;
/** Without a limit, all million codes could be tried. */
const MOST_TRIES = 5;
const GONE = '验证码已失效，请重新获取';

interface Sent {
  phone: string;
  code: string;
  expires: number;
  wrongTries: number;
}

/** Prints the SMS codes in the terminal instead of sending them. */
export class SmsCodes {
  readonly #sent = new Map<string, Sent>();

  constructor(private readonly print: (line: string) => void) {}

  send(phone: string): { verifyNo: string } {
    const code = String(randomInt(1_000_000)).padStart(6, '0');
    const verifyNo = randomUUID();
    this.#sent.set(verifyNo, { phone, code, expires: Date.now() + VALID_MS, wrongTries: 0 });
    this.print(`${phone} 的短信验证码：${code}（5 分钟内有效）`);
    return { verifyNo };
  }

  /** Checks a code. A right code can be used once; after a wrong one the user can try again. */
  take(phone: string, verifyNo: string, code: string): void {
    const sent = this.#sent.get(verifyNo);
    if (sent?.phone !== phone || sent.expires < Date.now()) throw new Refusal(GONE);
    // A copied code may have blanks around it.
    if (sent.code !== code.trim()) {
      if (++sent.wrongTries === MOST_TRIES) this.#sent.delete(verifyNo);
      throw new Refusal('验证码错误，请重新输入');
    }
    this.#sent.delete(verifyNo);
  }

  forget(): void {
    this.#sent.clear();
  }

  /** The last code that was sent to this number. */
  latest(phone: string): string {
    return [...this.#sent.values()].findLast((sent) => sent.phone === phone)?.code ?? '';
  }
}
