import type { AiEventName, AiStreamEvent, KeepIn, KeepInChat } from '@vondrel/bridge';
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
  /** The answer is complete, but its page hasn't stored it yet. */
  isWhole: boolean;
  /** The page that asked is gone, so the answer is stored here. */
  isOrphan: boolean;
  /** The window in which the question was asked. */
  asker: ShellWindow | undefined;
  /** The windows that show the answer and get its events. */
  listeners: Set<ShellWindow>;
  forget: (Unsubscribe | undefined)[];
}

/** Tells pages that still show an answer that it was stopped elsewhere. */
const ENDED = { name: 'done', data: '' } as const;

/**
 * The running answers of one kind, by the id that their page knows. The page stores the answer. If
 * the page crashes or reloads, the stream goes on and the answer is stored here.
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

  /** Starts a stream and sends its events to the page that asked. Closing the window cancels it. */
  run(
    id: number,
    sender: Sender,
    keepIn: KeepIn | null | undefined,
    start: (report: Report) => AiStream,
  ): { id: number } {
    const { window } = sender;
    const mine: Running = {
      keepIn,
      arrived: { text: '', disclaimers: [], recordNo: '' },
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

  /**
   * Stops an answer. If its page is gone, what has arrived is stored here, since no page will do
   * it.
   */
  cancel(id: number): void {
    const mine = this.#streams.get(id);
    mine?.stream?.cancel();
    if (!mine?.isOrphan) return void this.#take(id);
    this.#keep(id);
    // Other windows may show the answer as well.
    this.#tell(id, mine, ENDED);
  }

  /** The answers that `isMeant` selects will be stored in `chat` instead. */
  move(isMeant: (keepIn: KeepIn) => keepIn is KeepInChat, chat: KeepInChat['chat']): void {
    for (const mine of this.#streams.values())
      if (mine.keepIn && isMeant(mine.keepIn)) mine.keepIn = { ...mine.keepIn, chat };
  }

  /**
   * Sends an answer whose page is gone to this page, from its beginning. Several pages can follow
   * the same answer.
   */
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
      const send = (name: AiEventName, data: string) =>
        push(window, this.event, { id, name, data } satisfies AiStreamEvent);
      for (const text of arrived.disclaimers) send('disclaimer', text);
      send('delta', arrived.text);
      return { id, ...keepIn };
    }
    return null;
  }

  #tell(id: number, { listeners }: Running, event: Parameters<Report>[0]): void {
    for (const window of listeners)
      if (!window.destroyed) push(window, this.event, { id, ...event } satisfies AiStreamEvent);
  }

  /**
   * Runs before `#tell`: if the page is gone, the answer must be stored when others hear of its
   * end.
   */
  #hear(id: number, mine: Running, { name, data }: Parameters<Report>[0]): void {
    const { arrived, isOrphan } = mine;
    if (name === 'delta') arrived.text += data;
    else if (name === 'disclaimer') arrived.disclaimers.push(data);
    else if (name === 'record_no') arrived.recordNo ||= data;
    else if (name === 'done') {
      mine.isWhole = true;
      if (isOrphan || !mine.keepIn) this.#keep(id);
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

/** The part that the page stores unchanged. It may close an open code block and append text. */
const beginningOf = ({ text }: Arrived): string => text.split('```', 1)[0]?.trimEnd() ?? '';
