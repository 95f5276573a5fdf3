/*
 * Collects what a report needs (one chart or a pair, a question, chosen notes), starts it, and
 * shows its text with follow-up questions below. The first party is the chart the shown report is
 * anchored to, or else the one on the board; a pair also takes a saved partner. `start` is reached
 * from the button and from Enter in the question field, checks the preconditions in turn, and
 * hands a finished order to `report`. The report's own state lives in that store, outside this
 * component, which subscribes to single values of it.
 */
import type { NoteRefPayload } from '@vondrel/bridge';
import { useState } from 'react';
import { useActions, useApp, useReadApp } from '../../app';
import { boardKey, personBoardKey } from '../../app/tabs/boardKey';
import { isServiceMissing } from '../../app/isServiceMissing';
import { readSetting } from '../../settings/table';
import { type CaseCtx, studyCaseSystem } from '../../study/cases/caseCtx';
import { type HepanSubtype, type ReadingMode, readingOrder } from '../../study/report/reading';
import { chartCode } from '../../study/notes/noteRefs';
import { RecastNote } from '../../study/report/RecastNote';
import { ReportText } from '../../study/report/ReportText';
import { useFollowEnd } from '../../study/view/useFollowEnd';
import { useStoreValue } from '../../study/view/useStoreValue';
import { useDialog } from '../../ui/DialogProvider';
import { TextArea } from '../../ui/TextArea';
import { FollowUp } from './FollowUp';
import { PartyCard } from './PartyCard';
import { ReportAbout } from './ReportAbout';
import { SynastryFields, usePartner } from './SynastryFields';
import type { ReadingFace } from './useReading';
import { useTabQuestion } from './useTabQuestion';

interface AiChartBodyProps {
  mode: ReadingMode;
  reading: ReadingFace;
  /** The id of the tab beside the panel. `currentCase` is the chart on its board. */
  plateId: string;
  currentCase: CaseCtx | null;
}

/** The form and the text of one kind of report, with follow-up questions. */
export function AiChartBody({ mode, reading, plateId, currentCase }: AiChartBodyProps) {
  const { report, textBox, anchor, releaseAnchor } = reading;
  const isPair = mode === 'synastry';
  // The anchor wins over the board, so switching boards does not change the party of the next
  // report. After `releaseAnchor` this falls back to `currentCase`.
  const first = anchor ?? currentCase;
  const partner = usePartner(reading.partnerUid, isPair, first);
  const [subtype, setSubtype] = useState<HepanSubtype>('LOVE');
  const board = useApp((app) => boardKey(app, plateId));
  // It belongs to the chart that the next report is about.
  const question = useTabQuestion(`reading:${mode}:${anchorKey(anchor) ?? board}`);
  // The notes chosen on the first party's card; null if there are none. Those of the partner are
  // kept apart, as they count only in a pair.
  const [notes, setNotes] = useState<NoteRefPayload | null>(null);
  const [partnerNotes, setPartnerNotes] = useState<NoteRefPayload | null>(null);
  // False while it is still unknown whether a user is signed in, so `start` does not ask for a
  // login too early.
  const isSignedOut = useApp((app) => app.userReady && !app.user);
  // Only decides whether the hint below the button appears.
  const isOwnModelChosen = useApp((app) => readSetting(app.settings, 'ai.channel') === 'byok');
  const readApp = useReadApp();
  const { setShowLogin } = useActions();
  const { alert } = useDialog();
  const isBusy = useStoreValue(report, (state) => state.isBusy);
  const about = useStoreValue(report, (state) => state.about);
  const box = useFollowEnd<HTMLDivElement>(useStoreValue(report, (state) => state.asked));
  // The order counts: the first party comes before the partner, and `names` follows it. A pair
  // without a chosen partner has just one entry here.
  const parties = [first, isPair ? partner.party : null].filter((party) => party !== null);
  const names = parties.map(({ name }) => name);
  // An empty string means that nothing speaks against the comparison. Otherwise the text disables
  // the button, is the alert in `start`, and stands in for the empty report.
  const refusal = isPair && first ? synastryRefusal(first) : '';

  const start = async () => {
    // Enter calls this even while the button is disabled, so each condition of the button is
    // checked again here.
    if (isBusy) return;
    if (isSignedOut) {
      // The alert is left out if the service is missing, but the login dialog opens in both cases.
      if (!(await isServiceMissing()))
        await alert('AI 解析需要先登录（点击左下角菜单底部账号入口登录）');
      setShowLogin(true);
    } else if (!first) {
      await alert(
        isPair ? '当前盘面不可用，无法作为甲方' : '当前盘面没有可用命盘，请先在盘面页打开一张盘',
      );
    } else if (refusal) await alert(refusal);
    else if (isPair && !partner.party) await alert('请先选择乙方档案');
    else {
      // Without a pair the partner's notes are ignored, and missing choices are dropped, so the
      // list may be empty.
      const noteRefs = [notes, isPair ? partnerNotes : null].filter((each) => each !== null);
      const choice = { subtype, question: question.text, parties, noteRefs };
      // The settings are read at this moment through `readApp`, so the component need not render
      // again whenever one of them changes.
      report.start(readingOrder(mode, choice, readApp().settings));
      question.ask(report);
    }
  };

  const label = anchor ? '报告锚定' : '当前盘面';
  return (
    <>
      <div ref={box} className="ai-chart-scroll">
        <div className="ai-chart-content">
          <PartyCard
            label={isPair ? `甲方（${label}）` : label}
            party={first}
            code={chartCode(0)}
            names={names}
            onNotes={setNotes}
          >
            {anchor && (
              <button
                type="button"
                className="link"
                title="不再用这份报告当时的盘，改用盘面页当前那张"
                onClick={releaseAnchor}
              >
                用当前盘面
              </button>
            )}
          </PartyCard>
          {isPair && (
            <SynastryFields
              partner={partner}
              names={names}
              onPick={reading.setPartnerUid}
              onNotes={setPartnerNotes}
              subtype={subtype}
              onSubtype={setSubtype}
            />
          )}
          <label className="ai-chart-asked">
            <span className="hint">追问（可选）</span>
            <TextArea
              className="field study-input ai-chart-question"
              placeholder="例如：今年事业运势如何？（Enter 直接生成，Shift+Enter 换行）"
              value={question.text}
              onChange={({ target }) => question.type(target.value)}
              onKeyDown={(event) => {
                // Enter also confirms a word of the input method.
                if (event.key !== 'Enter' || event.shiftKey || event.nativeEvent.isComposing)
                  return;
                // Otherwise Enter would also put a line break into the question.
                event.preventDefault();
                void start();
              }}
            />
          </label>
          <button
            type="button"
            className="btn btn-primary"
            disabled={isBusy || !first || (isPair && (!partner.party || refusal !== ''))}
            onClick={() => void start()}
          >
            开始生成
          </button>
          {isOwnModelChosen && (
            <p className="hint">报告由官方服务生成，不经过你选的「自带模型」。</p>
          )}
          <ReportAbout report={report} label="报告" />
          <RecastNote parties={about?.parties} shown={currentCase} />
          <ReportText
            report={report}
            ref={textBox}
            empty={
              refusal ||
              (isPair
                ? '甲方取当前盘面，选好乙方与合盘类型后点「开始生成」'
                : '按当前盘面出整篇解析报告；报告只存在本机，可随时导出')
            }
            waiting="正在生成报告…"
          />
        </div>
      </div>
      <FollowUp report={report} />
    </>
  );
}

/** Only saved persons can be anchored. */
function anchorKey(anchor: CaseCtx | null): string | undefined {
  // A chart without a uid gives undefined, and the question is then kept under the key of the
  // board instead.
  if (!anchor?.uid) return undefined;
  // Boards say char8 where cases say bazi; any other system is keyed as ziwei.
  return personBoardKey(studyCaseSystem(anchor) === 'bazi' ? 'char8' : 'ziwei', anchor.uid);
}

/**
 * The empty text lets ziwei through, since callers test for an empty string. A new system needs an
 * entry here, or its lookup gives undefined.
 */
const REFUSED = {
  ziwei: '',
  bazi: '合盘仅支持紫微命盘，请切换到紫微盘后再试',
  liuyao: '合盘不适用于六爻，请切换到紫微盘后再试',
  qimen: '合盘不适用于奇门，请切换到紫微盘后再试',
};

/** The reason why this chart cannot be compared with another one. */
const synastryRefusal = (first: CaseCtx): string => REFUSED[studyCaseSystem(first)];
