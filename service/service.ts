import { createServer } from 'node:http';
import type { IncomingMessage, ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import type { Route } from '@vondrel/bridge';
import { sendData, sendEnvelope } from './envelope';
import { whoAsks } from './logins';
import { inputOf } from './received';
import { routesOf } from './routes';
import { SmsCodes } from './smsCodes';
import { leaveOut, nullWhereEmpty } from './sparse';
import { openStore } from './store';
import { Refusal } from './subject';
import type { Sending } from './subject';
import { SUBJECTS } from './subjects';

export interface ServiceOptions {
  /** The folder of the database. Without it the database is in memory. */
  folder?: string;
  /** By default any free port. */
  port?: number;
  /** Gets the lines that the service prints, such as SMS codes. */
  print?: (line: string) => void;
  /** Sends null for empty texts, lists and records. */
  sendsNull?: boolean;
  /** Called first for each request. If it returns false, the service answers. */
  before?: (request: IncomingMessage, response: ServerResponse) => boolean;
}

/** Delays and failures that a test can switch on. */
export interface Mood {
  /** The only request that is affected; all of them when absent. */
  only?: { route: Route };
  /** Runs when a request has arrived. The service carries it out when this has resolved. */
  first?: () => unknown;
  /** Takes the request and never answers. */
  silent?: boolean;
  /** A renewed login also gets a new refresh token, and the former tokens end at once. */
  replacesRefresh?: boolean;
  /** Leaves out the members with these names in its replies. */
  without?: readonly string[];
  /** Refuses with this sentence. */
  refusal?: string;
  /** Does what was asked, but the connection breaks before the reply. */
  breaks?: boolean;
  /**
   * Sends only so many bytes of a file and then nothing more. With `breaks` the connection ends
   * there.
   */
  onlyBytes?: number;
  /**
   * The pause between two pieces of an answer of the AI. It can be changed while the answer is
   * being sent.
   */
  pauseMs?: number;
}

export type RunningService = Awaited<ReturnType<typeof startService>>;

/**
 * Starts a small stand-in for the online service, with real requests, logins and state in one file.
 */
export async function startService({
  folder,
  port = 0,
  print,
  sendsNull,
  before,
}: ServiceOptions = {}) {
  const printLine = print ?? (() => {});
  const codes = new SmsCodes(printLine);
  const find = routesOf(Object.values(SUBJECTS).flatMap(({ answers }) => answers));
  let mood: Mood = {};

  const server = createServer((request, response) => {
    if (before?.(request, response)) return;
    respond(request, response).catch((error: unknown) => {
      if (!(error instanceof Refusal)) printLine(`${request.url}: ${String(error)}`);
      const { message, code } =
        error instanceof Refusal ? error : new Refusal('服务暂时不可用，请稍后重试');
      sendEnvelope(response, { code, msg: message });
    });
  });
  // If another service already uses the port, this fails before the database is opened.
  await new Promise<void>((resolve, reject) => {
    server.once('error', reject);
    server.listen(port, '127.0.0.1', resolve);
  });
  const state = openStore(folder, { codes, print: printLine });

  async function respond(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const url = new URL(request.url ?? '/', 'http://127.0.0.1');
    const found = find(request.method ?? 'GET', url.pathname);
    // Keeps web pages in the computer's browser out: they can't send this header without a
    // preflight request, which fails here.
    if (!found || !request.headers.client) throw new Refusal('此功能的在线服务尚未开放', 404);
    const { answer, members } = found;
    const input = { ...(await inputOf(request, url)), ...members } as never;
    const moodNow = () => (!mood.only || mood.only.route === answer.route ? mood : {});
    const { silent, first, refusal, breaks, onlyBytes, replacesRefresh, without } = moodNow();
    if (silent) return;
    await first?.();
    if (refusal) throw new Refusal(refusal);
    const { user, headers } = whoAsks(state.db, request.headers, replacesRefresh);
    for (const [name, value] of Object.entries(headers)) response.setHeader(name, value);
    if (!user && !answer.forAll) throw new Refusal('未登录，请先登录', 401);
    state.db.transaction(() => {
      for (const subject of Object.values(SUBJECTS)) subject.due?.(state);
    })();
    const asked = { ...state, input, headers: request.headers, user };
    const reply = state.db.transaction(() => answer.reply(asked))();
    if (onlyBytes !== undefined) cutShort(response, onlyBytes, breaks);
    else if (breaks) return void response.destroy();
    const send = (data: unknown) => {
      const sent = sendsNull ? nullWhereEmpty(data) : data;
      sendData(response, without ? leaveOut(sent, without) : sent);
    };
    if (typeof reply !== 'function') send(reply);
    else await (reply as Sending)(response, { send, pauseMs: () => moodNow().pauseMs });
  }

  return {
    port: (server.address() as AddressInfo).port,
    /** The code of the last SMS to this number. */
    codeFor: (phone: string) => codes.latest(phone),
    /** Makes all SMS codes invalid, as if they had expired. */
    forgetCodes: () => codes.forget(),
    /** An empty `Mood` restores the normal behaviour. */
    behave(next: Mood): void {
      mood = next;
    },
    /**
     * Carries out these requests only after `release`. `arrived` resolves when the first one has
     * come.
     */
    hold(only?: Mood['only']) {
      let go = () => {};
      const released = new Promise<void>((resolve) => (go = resolve));
      const arrived = new Promise<void>((resolve) => {
        const first = () => (resolve(), released);
        mood = { only, first };
      });
      const release = () => {
        mood = {};
        go();
      };
      return { arrived, release };
    },
    db: state.db,
    async close(): Promise<void> {
      server.closeAllConnections();
      await new Promise((resolve) => server.close(resolve));
      state.db.close();
    },
  };
}

function cutShort(response: ServerResponse, bytes: number, breaks = false): void {
  response.end = ((file: Buffer) =>
    response.write(file.subarray(0, bytes), () => {
      if (breaks) response.destroy();
    })) as unknown as ServerResponse['end'];
}
