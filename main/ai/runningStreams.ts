import type { AiStreamEvent, KeepAsReport, KeepIn } from '@vondrel/bridge';
import type { Sender, ShellWindow, Unsubscribe } from '@vondrel/shell';
import { getCurrentDbPath } from '../db/connection';
import type { Archive } from '../db/connection';
import { push } from '../windows/push';
import { onTabMerged } from '../windows/tabMerge';
import { keeperOf } from './keepAnswer';
import type { Arrived, Ending, Keeper } from './keepAnswer';
import type { AiStream, Report } from './stream';

type Step = Omit<AiStreamEvent, 'id'>;

interface Running {
  keepIn: KeepIn | null | undefined;
  keeper: Keeper | null | undefined;
  arrived: Arrived;
  /** The windows that show the answer. Each page knows it by an id of its own. */
  shownIn: Map<number, ShellWindow>;
  /** The answer ends when this window is closed. */
  askedIn?: ShellWindow;
  stream?: AiStream;
  isOver: boolean;
  forget: Unsubscribe[];
}

const STOPPED: Step = { name: 'stopped', data: '' };
const NOTHING_CAME = '这次没有收到任何内容，请再试一次';

/**
 * The running answers of one kind. They are stored here, and pages only show them: an answer goes
 * on while its page is reloaded or shows something else. It ends when the window is closed in which
 * it was asked for, unless the tabs of that window were moved to the main one.
 */
export class RunningStreams {
  /** By all ids by which pages know them. */
  readonly #streams = new Map<number, Running>();
  #lastId = 0;

  constructor(private readonly event: 'ai.onEvent' | 'fortune.onEvent') {
    onTabMerged((from, to) => {
      for (const mine of new Set(this.#streams.values()))
        if (mine.askedIn === from) this.#endWith(mine, to);
    });
  }

  /** Starts a stream, once everything is `ready`. */
  async run(
    sender: Sender,
    keepIn: KeepIn | null | undefined,
    start: (report: Report) => AiStream,
    ready?: Promise<unknown>,
  ): Promise<{ id: number }> {
    const mine: Running = {
      keepIn,
      keeper: keepIn && keeperOf(keepIn),
      arrived: { text: '', disclaimers: [], recordNo: '' },
      shownIn: new Map(),
      isOver: !sender.window,
      forget: [],
    };
    if (sender.window) this.#endWith(mine, sender.window);
    const id = this.#show(mine, sender);
    const begin = () => {
      if (!mine.isOver) mine.stream = start((event) => this.#hear(mine, event));
    };
    // Not awaited, because the page needs the id to stop the answer.
    if (ready) void ready.then(begin);
    else begin();
    return { id };
  }

  cancel(id: number): void {
    const mine = this.#streams.get(id);
    if (mine) this.#end(mine, STOPPED, 'stopped');
  }

  /** Sends a running answer to a further page, from its beginning. */
  follow<Kept extends KeepIn>(
    sender: Sender,
    isWanted: (keepIn: KeepIn, archive: Archive) => keepIn is Kept,
  ): ({ id: number } & Kept) | null {
    for (const mine of this.#streams.values()) {
      const { keepIn, keeper, arrived } = mine;
      if (!keepIn || !keeper || !isWanted(keepIn, keeper.archive)) continue;
      const id = this.#show(mine, sender);
      for (const data of arrived.disclaimers) this.#tell(mine, { name: 'disclaimer', data }, id);
      this.#tell(mine, { name: 'delta', data: arrived.text }, id);
      return { id, ...keepIn };
    }
    return null;
  }

  followReport(sender: Sender, place: string): ({ id: number } & KeepAsReport) | null {
    return this.follow(
      sender,
      (keepIn, { path }): keepIn is KeepAsReport =>
        'place' in keepIn &&
        keepIn.place === place &&
        // In another archive, the same place shows other persons.
        path === getCurrentDbPath(),
    );
  }

  #endWith(mine: Running, window: ShellWindow): void {
    mine.askedIn = window;
    mine.forget.push(
      window.onClosed(() => {
        if (mine.askedIn === window) this.#end(mine, STOPPED, 'left');
      }),
    );
  }

  #show(mine: Running, sender: Sender): number {
    const id = ++this.#lastId;
    if (!sender.window) return id;
    this.#streams.set(id, mine);
    mine.shownIn.set(id, sender.window);
    mine.forget.push(sender.onPageGone(() => mine.shownIn.delete(id)));
    return id;
  }

  #hear(mine: Running, event: Parameters<Report>[0]): void {
    const { name, data } = event;
    const { arrived, keepIn } = mine;
    if (name === 'delta') arrived.text += data;
    else if (name === 'disclaimer') arrived.disclaimers.push(data);
    else if (name === 'record_no') arrived.recordNo ||= data;

    const isReport = keepIn && 'place' in keepIn;
    if (name === 'error') this.#end(mine, event, { error: data });
    else if (name !== 'done') this.#tell(mine, event);
    else if (isReport || data === 'truncated' || arrived.text.trim())
      this.#end(mine, event, 'whole');
    else this.#end(mine, { name: 'error', data: NOTHING_CAME }, { error: NOTHING_CAME });
  }

  /** Stores the answer, and then tells the pages that it has ended. */
  #end(mine: Running, last: Step, ending: Ending): void {
    if (mine.isOver) return;
    mine.isOver = true;
    mine.stream?.cancel();
    for (const forget of mine.forget) forget();
    for (const [id, each] of this.#streams) if (each === mine) this.#streams.delete(id);
    const stored = mine.keeper?.keep(mine.arrived, ending, mine.stream?.sentBooks);
    this.#tell(mine, { ...last, stored });
  }

  /** Without `id`, all pages that show the answer are told. */
  #tell({ shownIn }: Running, step: Step, only?: number): void {
    for (const [id, window] of shownIn)
      if (!window.destroyed && (only ?? id) === id)
        push(window, this.event, { id, ...step } satisfies AiStreamEvent);
  }
}
