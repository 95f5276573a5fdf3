/*
 * Puts the study page together: the rail of conversations, the case cards, the transcript, the
 * materials and the composer. The conversation and the case store come from one hook and are
 * shared by nearly all parts, so a change in one part shows in the others. What another page
 * handed over arrives as `intent` and sets the first case, the materials and the kind of study. A
 * question goes from the composer to `send`, which checks the login and the number of charts
 * before it passes text, cases, notes and materials to the conversation. Changing the chat always
 * goes through `turnTo` with the former and the next chat.
 */
import type { NoteRefPayload } from '@vondrel/bridge';
import { useCallback, useRef, useState } from 'react';
import { useActions, useApp } from '../../app';
import { mergeCaseRows } from '../../archive/cases/caseRows';
import { allPersons } from '../../archive/longLists';
import { StudyHelp } from '../../dock/study/StudyDock';
import { firstClick } from '../../lib/firstClick';
import { reportError } from '../../lib/reportError';
import { useOneAtATime } from '../../lib/useOneAtATime';
import { AiChannelBadge } from '../../study/ai/AiChannelBadge';
import { useAiModel } from '../../study/ai/useAiModel';
import { type CaseCtx, studyCaseSystem, studySentCases } from '../../study/cases/caseCtx';
import { handedCase } from '../../study/cases/handedCase';
import { useConversation } from '../../study/conversation/useConversation';
import { useHandedText } from '../../study/handOver/useHandedText';
import { MaterialsBar } from '../../study/materials/MaterialsBar';
import { useLocalMaterials } from '../../study/materials/useLocalMaterials';
import { useMaterialChoice } from '../../study/materials/useMaterialChoice';
import { useStudyCatalogue } from '../../study/materials/useStudyCatalogue';
import { isPersonSystem } from '../../study/studySystem';
import { Composer } from '../../study/view/Composer';
import { MaterialsHint } from '../../study/view/MaterialsHint';
import { ReferenceSwitch } from '../../study/view/ReferenceSwitch';
import { StudyExport } from '../../study/view/StudyExport';
import { Transcript, type TranscriptHandle } from '../../study/view/Transcript';
import { useStoreValue } from '../../study/view/useStoreValue';
import { useDialog } from '../../ui/DialogProvider';
import { WithNames } from '../../ui/WithNames';
import { CaseCards } from './CaseCards';
import { CasePicker, type Pickable } from './CasePicker';
import { mismatchText, pageQuestion, shortageText, skillMinimum } from './pageQuestion';
import { emptyTextOf, headTextOf, placeholderOf } from './pageTexts';
import { SessionRail } from './SessionRail';
import { TermMenus } from './TermMenus';
import { useChartPanes } from './useChartPanes';
import { useStudyCases } from './useStudyCases';
import { useHandedOver, useStudyStart } from './useStudyStart';
import './study.css';

/**
 * One shared array, so MaterialsBar gets the same reference at each render while the cases are not
 * referenced.
 */
const NO_CASES: readonly CaseCtx[] = [];

/** AI 研习: conversations about concepts, persons and boards. */
export function StudyChat() {
  const intent = useHandedOver();
  const { conversation, cases: store } = useConversation({
    reportsTimes: true,
    firstCase: handedCase(intent),
  });
  const { draft, take, hearSessions, turnTo } = useStudyStart({
    intent,
    conversation,
    cases: store,
  });
  const { alert } = useDialog();
  // False until `userReady` is set, so the login button does not show up while the user is still
  // unknown.
  const isSignedOut = useApp((app) => app.userReady && !app.user);
  const { setShowLogin } = useActions();
  const catalogue = useStudyCatalogue();
  const materials = useMaterialChoice('study', catalogue, intent);
  const model = useAiModel();
  const local = useLocalMaterials(model.isByok, materials);
  const cases = useStudyCases(store, intent?.system);
  // The cards toggle the boards through this object, and the boards themselves are drawn at the
  // end of the page.
  const panes = useChartPanes(cases.list);
  const isReferenced = useStoreValue(store, (state) => state.isReferenced);
  // Keyed by the id that caseIdOf gives, and sent along with each question.
  const [notes, setNotes] = useState<Readonly<Record<string, NoteRefPayload | null>>>({});
  // Null while the picker is closed, otherwise the lists it shows.
  const [pickable, setPickable] = useState<Pickable | null>(null);
  const runOne = useOneAtATime();
  const [hasHelp, setHelp] = useState(false);
  // Filled by Transcript and passed to StudyExport, which needs it for the export.
  const transcript = useRef<TranscriptHandle>(null);
  const question = useRef<HTMLTextAreaElement>(null);
  // What another page handed over no longer applies once a stored chat was opened.
  const isFirst = useStoreValue(conversation, ({ opened }) => opened === 0);
  // Null drops the handed text, the element facts and `carryZiwei` together. The materials and the
  // cases above still take `intent` itself.
  const handed = isFirst ? intent : null;
  const { docText, withPassage, note } = useHandedText(handed, materials.books, model.isByok);

  const [main] = cases.list;
  const minimum = skillMinimum(materials);
  // Counts the charts that would be sent, not the cards. With the reference switched off it is 0,
  // however many cases are listed.
  const charts = isReferenced ? studySentCases(cases.list).length : 0;
  // A skill that needs 2 charts is short with 1 chart sent, and also with 2 cases whose reference
  // is off. With a minimum of 0 it cannot be short.
  const isShort = charts < minimum;
  // Just a warning in the materials bar, shown when the charts suffice. Unlike a shortage, it does
  // not keep `send` from asking.
  const mismatch = mismatchText(materials, main);

  function send(text: string): void {
    // The login is not needed when `isByok` is set. This return and the next come before `take()`,
    // so a refused question takes nothing.
    if (isSignedOut && !model.isByok) {
      setShowLogin('question');
      return;
    }
    if (isShort) {
      const { customSkill, skill } = materials;
      // A custom skill goes before a chosen one, and the name is empty if neither is there.
      const name = customSkill?.name ?? skill?.name ?? '';
      void alert(shortageText(name, minimum, charts, isReferenced));
      return;
    }
    // These facts came with the handed-over case, so they are left out once the cases were
    // switched.
    const elementFacts = cases.wasSwitched ? undefined : handed?.elementFacts;
    // The cases are asked from the store at this moment instead of using the rendered list. For
    // the handed text, `docText` wins and the element facts are used only without it.
    conversation.ask(
      pageQuestion({
        text,
        cases: store.ofToday(),
        isReferenced,
        sentText: withPassage?.(text),
        handedText: docText ?? elementFacts,
        carryZiwei: handed?.carryZiwei,
        notes,
        materials,
      }),
      take(),
    );
  }

  const openPicker = () =>
    runOne(async () => {
      try {
        // A failed read of hexagrams or qimen boards counts as an empty list, so the persons can
        // still be picked. `allPersons` has no such fallback: its failure leads to the alert, and
        // no picker opens.
        const [persons, liuyao, qimen] = await Promise.all([
          allPersons(),
          desk.liuyao.listCases().catch(() => []),
          desk.qimen.listCases().catch(() => []),
        ]);
        // Set after all reads have ended, so the counts on the tabs are complete from the start.
        setPickable({ persons, cases: mergeCaseRows(liuyao, qimen, 'all') });
      } catch (error) {
        reportError('读取档案库失败', error);
        await alert('读取档案库失败');
      }
    });
  // `pickPerson` gives its result at once and `pickCase` by a promise, and both end here. A false
  // result leaves the picker open for another choice.
  const closeIf = (isDone: boolean) => isDone && setPickable(null);

  const newChat = () => {
    // Must be read before `startNew`, since `turnTo` needs the chat that is being left.
    const { chat } = conversation.get();
    // Not awaited: the new conversation begins at once, without waiting for the running answer to
    // end.
    void conversation.stop();
    conversation.startNew();
    // A new chat begins with its cases referenced, even if the switch was off in the former one.
    store.change({ isReferenced: true });
    // Null stands for a new chat without a stored one; the rail passes the stored chat in this
    // place.
    turnTo(chat, null);
  };
  // The updater form builds on the latest notes, so two cards that report together do not
  // overwrite each other, and the callback needs no dependencies.
  const keepNotes = useCallback(
    (caseId: string, payload: NoteRefPayload | null) =>
      setNotes((before) => ({ ...before, [caseId]: payload })),
    [],
  );
  // The main case limits the chosen kind: with 'ziwei' chosen and a 'liuyao' case as the main one,
  // the menus stay hidden. Without any case the kind alone decides.
  const showZiweiQuickTerms =
    cases.system === 'ziwei' && (!main || studyCaseSystem(main) === 'ziwei');
  return (
    <div className="study-page" data-help={hasHelp || undefined}>
      <SessionRail
        conversation={conversation}
        onRead={hearSessions}
        onShow={(next) => turnTo(conversation.get().chat, next)}
        onNew={newChat}
        onEmptied={() => store.change({ cases: [] })}
      />
      <section className="study-main">
        <header className="study-head">
          <h1>AI 解读</h1>
          <p className="hint">
            <WithNames text={headTextOf(main)} names={[main?.person && main.name]} />
          </p>
          <AiChannelBadge model={model} />
          {isSignedOut && (
            <button type="button" className="btn" onClick={() => setShowLogin(true)}>
              登录
            </button>
          )}
          <StudyExport
            conversation={conversation}
            transcript={transcript}
            cases={cases.list}
            title={main ? `${main.name} · 研习` : 'AI 解读'}
            mustConfirm={cases.wasSwitched}
          />
          <button
            type="button"
            className="btn btn-bare"
            title="技能、参考书与案例怎么用"
            aria-pressed={hasHelp}
            onClick={(event) => firstClick(event, () => setHelp(!hasHelp))}
          >
            帮助
          </button>
        </header>
        <CaseCards
          cases={cases}
          isOpen={panes.isOpen}
          onToggle={panes.toggle}
          onNotes={keepNotes}
          onAdd={() => void openPicker()}
        />
        <Transcript
          ref={transcript}
          conversation={conversation}
          cases={cases.list}
          model={model}
          note={note}
          empty={
            <div className="study-empty">
              <h2>AI 解读 · 向我提问</h2>
              <p>
                <WithNames text={emptyTextOf(main)} names={[main?.person && main.name]} />
              </p>
              <MaterialsHint catalogue={catalogue} />
            </div>
          }
        />
        <footer className="study-foot">
          <MaterialsBar
            catalogue={catalogue}
            choice={materials}
            local={local}
            isByok={model.isByok}
            cases={isReferenced ? cases.list : NO_CASES}
            skillNote={
              isShort ? (
                <span className="study-warn" title="技能需要命盘才能运行">
                  需 {minimum} 张命盘（当前 {charts}）
                </span>
              ) : (
                mismatch && <span className="study-warn">{mismatch}</span>
              )
            }
          />
          <div className="study-quick">
            {showZiweiQuickTerms && <TermMenus field={question} />}
            <ReferenceSwitch cases={store} />
          </div>
          <Composer
            ref={question}
            draft={draft}
            conversation={conversation}
            placeholder={placeholderOf(main, isReferenced)}
            maxLines={10}
            autoFocus
            onSend={send}
          />
        </footer>
      </section>
      <StudyHelp open={hasHelp} focus="study" onClose={() => setHelp(false)} />
      {panes.panes}
      {pickable && (
        <CasePicker
          {...pickable}
          startsWithCases={!isPersonSystem(cases.system)}
          onPickPerson={(row) => closeIf(cases.pickPerson(row))}
          onPickCase={(row) => void cases.pickCase(row).then(closeIf)}
          onClose={() => setPickable(null)}
        />
      )}
    </div>
  );
}
