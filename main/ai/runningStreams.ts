import type { AiStreamEvent, KeepIn, KeepInChat } from '@vondrel/bridge';
import type { Sender, ShellWindow, Unsubscribe } from '@vondrel/shell';
import { onAnswerStored } from '../db/dao/chats';
import { push } from '../windows/push';
import { keepAnswer } from './keepAnswer';
import type { Arrived, Broken } from './keepAnswer';
import type { AiStream, Report } from './stream';

interface Running {
  stream?: AiStream;
  keepIn: KeepIn | null | undefined;
  arrived: Arrived;
  /** It is whole, and its page has yet to store it. */
  isWhole: boolean;
  /** The page that asked is gone, so the answer is stored here. */
  isOrphan: boolean;
  /** Where it was asked for. */
  asker: ShellWindow | undefined;
  /** Get the events: their pages show the answer. */
  listeners: Set<ShellWindow>;
  forget: (Unsubscribe | undefined)[];
}

/** For the pages that show an answer when somebody else has ended it. */
const ENDED = { name: 'done', data: '' } as const;

/**
 * Streams of one kind, each under the number by which its page knows it. The page stores the answer. If
 * it crashes or is loaded anew, the stream goes on and the answer is stored here.
 */
export class RunningStreams {
  readonly #streams = new Map<number, Running>();
  #lastId = 0;

  constructor(private readonly event: 'ai.onEvent' | 'fortune.onEvent') {
    onAnswerStored((text) => {
      for (const [id, { isWhole, arrived }] of this.#streams)
        if (isWhole && text.includes(beginningOf(arrived))) this.#take(id);
    });
  }

  nextId(): number {
    return ++this.#lastId;
  }

  /** Starts a stream whose events go to the page that asked. It ends with the window. */
  run(
    id: number,
    sender: Sender,
    keepIn: KeepIn | null | undefined,
    start: (report: Report) => AiStream,
  ): { id: number } {
    const { window } = sender;
    const mine: Running = {
      keepIn,
      arrived: { text: '', disclaimer: '', recordNo: '' },
      isWhole: false,
      isOrphan: false,
      asker: window,
      listeners: new Set(window && [window]),
      forget: [],
    };
    this.#streams.set(id, mine);
    mine.forget = [
      window?.onClosed(() => {
        if (mine.isWhole) return;
        mine.stream?.cancel();
        this.#keep(id, keepIn && { why: keepIn.whyLeft, isErr: false });
        this.#tell(id, mine, ENDED);
      }),
      sender.onPageGone(() => {
        mine.isOrphan = true;
        mine.listeners.clear();
        if (mine.isWhole) this.#keep(id);
      }),
    ];
    try {
      mine.stream = start((event) => {
        this.#hear(id, mine, event);
        this.#tell(id, mine, event);
      });
    } catch (error) {
      this.#take(id);
      throw error;
    }
    return { id };
  }

  /** Nothing happens when it has ended. Nobody but us could store what an orphan has said. */
  cancel(id: number): void {
    const mine = this.#streams.get(id);
    mine?.stream?.cancel();
    if (!mine?.isOrphan) return void this.#take(id);
    this.#keep(id);
    // Another window may show it, too.
    this.#tell(id, mine, ENDED);
  }

  /** Has an answer stored in another chat. */
  move(isMeant: (keepIn: KeepIn) => keepIn is KeepInChat, chat: KeepInChat['chat']): void {
    for (const mine of this.#streams.values())
      if (mine.keepIn && isMeant(mine.keepIn)) mine.keepIn = { ...mine.keepIn, chat };
  }

  /** Lets another page hear an orphan, from its beginning. There may be several. */
  follow<Kept extends KeepIn>(
    sender: Sender,
    isWanted: (keepIn: KeepIn, asker: ShellWindow | undefined) => keepIn is Kept,
  ): ({ id: number } & Kept) | null {
    const { window } = sender;
    for (const [id, mine] of this.#streams) {
      const { keepIn, isOrphan, asker, arrived } = mine;
      if (!window || !isOrphan || !keepIn || !isWanted(keepIn, asker)) continue;
      mine.listeners.add(window);
      sender.onPageGone(() => mine.listeners.delete(window));
      push(window, this.event, { id, name: 'delta', data: arrived.text });
      return { id, ...keepIn };
    }
    return null;
  }

  #tell(id: number, { listeners }: Running, event: Parameters<Report>[0]): void {
    for (const window of listeners)
      if (!window.destroyed) push(window, this.event, { id, ...event } satisfies AiStreamEvent);
  }

  /** The answer of an orphan is stored before anybody hears of its end. */
  #hear(id: number, mine: Running, { name, data }: Parameters<Report>[0]): void {
    const { arrived, isOrphan } = mine;
    if (name === 'delta') arrived.text += data;
    else if (name === 'disclaimer') arrived.disclaimer += `\n\n> ${data}`;
    else if (name === 'record_no') arrived.recordNo ||= data;
    else if (name === 'done') {
      mine.isWhole = true;
      if (isOrphan) this.#keep(id);
    } else if (name === 'error') {
      if (isOrphan) this.#keep(id, { why: data, isErr: true });
      else this.#take(id);
    }
  }

  #keep(id: number, broken?: Broken | null): void {
    const mine = this.#take(id);
    if (mine?.keepIn) keepAnswer(mine.keepIn, mine.arrived, broken);
  }

  #take(id: number): Running | undefined {
    const mine = this.#streams.get(id);
    this.#streams.delete(id);
    for (const forget of mine?.forget ?? []) forget?.();
    return mine;
  }
}

/** The page may have closed a block of code that the answer left open, and added to its end. */
const beginningOf = ({ text }: Arrived): string => text.split('```', 1)[0]?.trimEnd() ?? '';
