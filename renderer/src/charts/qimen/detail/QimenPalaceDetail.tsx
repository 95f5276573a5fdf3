/*
 * Shows the side panel for one palace: a title, a row of status chips and one of four tabs. The
 * detail and the relations are read from the board once per chart and palace, and the header, the
 * chips and the tab bodies all draw on that result. The active tab is held by the parent and
 * changed through onTab. The panel body is keyed by palace and tab, so React mounts it afresh when
 * either changes and no state carries over from the one before.
 */
import {
  configOf,
  palaceDetailOf,
  palaceRelationsOf,
  type QimenChart,
  type QimenPalaceTab,
  type QimenPlateConfig,
} from '@vondrel/qimen';
import { useMemo } from 'react';
import { CloseIcon } from '../../../ui/icons';
import { Tabs } from '../../../ui/Tabs';
import type { QimenPlateOptions } from '../plateOptions';
import { QimenPalaceRelationChart } from '../relations/QimenPalaceRelationChart';
import { GongCiTab } from './GongCiTab';
import { KeYingTab } from './KeYingTab';
import { NumbersTab } from './NumbersTab';
import { shortNameOfPalace, statusChipsOf } from './statusChips';
import './detail.css';

interface QimenPalaceDetailProps {
  chart: QimenChart;
  gong: number;
  /** The rules of the tab, if the board belongs to one. */
  config?: QimenPlateConfig;
  options: Pick<QimenPlateOptions, 'anGan' | 'anZhi' | 'changSheng' | 'wangShuai'>;
  tab: QimenPalaceTab;
  onTab: (tab: QimenPalaceTab) => void;
  onClose: () => void;
}

const TABS = [
  { key: 'relation', label: '关系图' },
  { key: 'keYing', label: '克应' },
  { key: 'gongCi', label: '宫辞' },
  { key: 'numbers', label: '数字' },
] as const satisfies { key: QimenPalaceTab; label: string }[];

/** Logs errors, so that an old board that the engine cannot read does not break the page. */
function guarded<Result>(what: string, gong: number, read: () => Result): Result | undefined {
  // Only errors thrown while read runs are caught here, so read has to be synchronous; a rejected
  // promise would pass through as a normal result.
  try {
    return read();
  } catch (error) {
    console.warn(`[qimen] ${what} 失败（宫 %s）：`, gong, error);
    return undefined;
  }
}

/** Everything about one palace. */
export function QimenPalaceDetail(props: QimenPalaceDetailProps) {
  const { chart, gong, config, options, tab, onTab, onClose } = props;
  const { detail, relations } = useMemo(() => {
    // The rules for both reads come from the board and not from the config prop, which is why
    // chart and gong are enough as dependencies. The config prop only reaches the chips and two of
    // the tabs.
    const rules = configOf(chart, null);
    // Each read has its own guard, so when the relations fail the detail still shows, and
    // relations is then undefined for the tooltip and the 宫辞 tab.
    return {
      detail: guarded('palaceDetailOf', gong, () => palaceDetailOf(chart, gong, rules)),
      relations: guarded('palaceRelationsOf', gong, () => palaceRelationsOf(chart, gong, rules)),
    };
  }, [chart, gong]);
  // Without a detail the title falls back to the bare palace number; with one, palace 1 reads
  // 坎1（水）.
  const name = detail ? `${shortNameOfPalace(detail.gong)}（${detail.gong.element}）` : gong;
  const chips = detail ? statusChipsOf(chart, detail, config, options.wangShuai) : [];
  return (
    <section className="qm-detail" aria-label="宫位详情">
      <header>
        <h2>宫位详情 · {name}</h2>
        <span className="hint">Esc 关闭 · 数字键 1–9 切宫</span>
        <button
          type="button"
          className="btn-icon"
          title="关闭（Esc）"
          aria-label="关闭宫位详情"
          onClick={onClose}
        >
          <CloseIcon />
        </button>
      </header>
      <div className="bar qm-status" title={relations?.notes.join('\n') || undefined}>
        {chips.map(({ text, look, title }) => (
          <span key={text} className={`badge ${look ? `qm-status-${look}` : ''}`} title={title}>
            {text}
          </span>
        ))}
      </div>
      {/*
       * Takes the focus away after a mouse click, so that the arrow keys still move between
       * palaces. Users who reach the tabs with the Tab key move between tabs.
       */}
      <div
        role="presentation"
        onClick={({ detail: clicks, target }) => clicks > 0 && (target as HTMLElement).blur()}
      >
        <Tabs items={TABS} active={tab} onPick={onTab} label="宫位详情" />
      </div>
      <div className="qm-detail-body" key={`${gong}-${tab}`}>
        {body()}
      </div>
    </section>
  );

  function body() {
    if (!detail) return <p className="hint">本宫详情暂不可用，不影响盘面。</p>;
    // A new tab needs a case here as well as an entry in TABS. The satisfies clause there checks
    // that each key is a QimenPalaceTab, not that every QimenPalaceTab is listed.
    switch (tab) {
      case 'relation':
        return (
          <QimenPalaceRelationChart
            chart={chart}
            gong={gong}
            detail={detail}
            showChangSheng={options.changSheng}
          />
        );
      case 'keYing':
        return <KeYingTab detail={detail} isCenter={gong === 5} config={config} />;
      case 'numbers':
        return <NumbersTab palace={detail.gong} />;
      case 'gongCi':
        return (
          <GongCiTab
            chart={chart}
            config={config}
            detail={detail}
            relations={relations}
            showAnGan={options.anGan}
            showAnZhi={options.anZhi}
            showChangSheng={options.changSheng}
          />
        );
    }
  }
}
