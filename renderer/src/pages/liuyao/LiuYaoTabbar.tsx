/*
 * Connects the list of open hexagrams in the app state to the shared tab bar, and gives it the
 * texts and payloads of this kind of tab. Closing by the user, of one tab or a batch, goes through
 * `useClosing`, whereas a tab that was handed over is taken out directly with `closeLiuYaoTab`. A
 * tab leaves in a payload marked `liuyao`, and the same mark decides whether an incoming one is
 * accepted.
 */
import { type LiuYaoTab, useActions, useApp } from '../../app';
import { liuyaoTabTooltip } from '../../app/tabs/liuyaoTabs';
import { mergeGroupOf } from '../../app/tabs/mergeGroup';
import { useClosing } from '../../app/tabs/useClosing';
import { TabbarView } from '../../ui/tabs/TabbarView';
import { TabFace } from '../../ui/tabs/TabFace';

interface LiuYaoTabbarProps {
  /** Undefined where the user can't cast a hexagram. */
  onAdd?: (() => void) | undefined;
  /** Saves the tab or updates its case. */
  onSave: (tab: LiuYaoTab) => void;
}

/** The open hexagrams. */
export function LiuYaoTabbar({ onAdd, onSave }: LiuYaoTabbarProps) {
  const tabs = useApp((app) => app.liuyaoTabs);
  const activeTabId = useApp((app) => app.activeLiuYaoTabId);
  const actions = useActions();
  const { close, closeBatch } = useClosing('liuyaoTabs');
  return (
    <TabbarView
      tabs={tabs}
      activeTabId={activeTabId}
      renderTab={(tab) => (
        <TabFace
          name={tab.name}
          lead="六爻 · "
          isActive={tab.id === activeTabId}
          title={liuyaoTabTooltip(tab)}
          saveText={tab.savedUid ? '已存' : '存'}
          onSave={() => onSave(tab)}
          onClose={() => void close(tab.id)}
        />
      )}
      tipOf={({ savedUid }, overSave) => {
        // Only the save mark has a tip of its own. Its text depends on `savedUid`, since the same
        // press either creates a case or updates the one the tab belongs to.
        if (!overSave) return undefined;
        return savedUid ? '更新这条案例（不会另存一条）' : '保存此卦例到档案库（含分类）';
      }}
      onSelect={actions.setActiveLiuYaoTabId}
      onClose={(id) => void close(id)}
      onHandedOver={actions.closeLiuYaoTab}
      onCloseBatch={(id, mode) => void closeBatch(id, mode)}
      onMove={actions.moveLiuYaoTab}
      floatOf={(tab) => ({
        floatId: `liuyao-tab-${tab.id}`,
        title: tab.name,
        payload: {
          type: 'chart',
          group: 'liuyao',
          uid: tab.id,
          title: tab.name,
          liuyaoTabs: [tab],
          activeLiuYaoTabId: tab.id,
          tab,
        },
      })}
      buildMergePayload={(tab) => ({ tab: { ...tab, group: 'liuyao' } })}
      onMergeIn={({ tab }, index) => {
        // A tab of another group is ignored, and the cast relies on this check. Tabs from this bar
        // pass it because `buildMergePayload` adds the group.
        if (mergeGroupOf(tab) === 'liuyao') actions.insertLiuYaoTab(tab as LiuYaoTab, index);
      }}
      actions={
        onAdd && (
          <button
            type="button"
            className="btn-icon"
            title="添加六爻卦盘（同一时刻可并存多个）"
            aria-label="添加六爻卦盘"
            onClick={onAdd}
          >
            ＋
          </button>
        )
      }
    />
  );
}
