/*
 * Shows the open qimen boards as tabs and connects their actions to the app state. Saving takes
 * one of two ways: a tab with a `savedUid` goes to `useCaseUpdate`, any other opens the dialog.
 * The dialog's result is written back to the tab with its new `savedUid`, so the next save is an
 * update. For a floating window or a merge, the payload carries the whole tab, and a tab that
 * arrives goes in through `insertQimenTab`.
 */
import { qimenTabTooltip } from '@vondrel/qimen';
import { useState } from 'react';
import { type QimenTab, useActions, useApp } from '../../app';
import { mergeGroupOf } from '../../app/tabs/mergeGroup';
import { shownCaseUid } from '../../app/tabs/qimenTabs';
import { useClosing } from '../../app/tabs/useClosing';
import { SaveQimenCaseDialog } from '../../archive/cases/SaveQimenCaseDialog';
import { TabbarView } from '../../ui/tabs/TabbarView';
import { TabFace } from '../../ui/tabs/TabFace';
import { useCaseUpdate } from './useCaseUpdate';

/** The open boards. A floating window passes no `onAdd`, so the user can't add any there. */
export function QimenTabbar({ onAdd }: { onAdd?: () => void }) {
  const tabs = useApp((app) => app.qimenTabs);
  const activeTabId = useApp((app) => app.activeQimenTabId);
  const actions = useActions();
  const { close, closeBatch } = useClosing('qimenTabs');
  const [savingId, setSavingId] = useState<string | null>(null);
  // There is one `busyId` for the whole bar: until the running update and its message are done,
  // `update` returns at once for every tab. The busy tab shows … in place of its save text.
  const [busyId, update] = useCaseUpdate();
  // Looked up by id on each render, so the dialog gets the current state of the tab and disappears
  // if the tab is closed meanwhile.
  const saving = tabs.find(({ id }) => id === savingId);
  return (
    <>
      <TabbarView
        tabs={tabs}
        activeTabId={activeTabId}
        renderTab={(tab) => (
          <TabFace
            name={tab.name}
            lead="奇门 · "
            isActive={tab.id === activeTabId}
            title={qimenTabTooltip(tab)}
            saveText={tab.id === busyId ? '…' : shownCaseUid(tab) ? '已存' : '存'}
            onSave={() => (tab.savedUid ? void update(tab) : setSavingId(tab.id))}
            onClose={() => void close(tab.id)}
          />
        )}
        tipOf={(tab, overSave) => {
          // The label of the button follows `shownCaseUid`, but the click follows `savedUid`. A
          // tab with only a `savedUid` therefore reads 存 and still updates its old case, which is
          // why it needs a tip of its own.
          if (!overSave) return undefined;
          if (shownCaseUid(tab)) return '更新这条案例（不会另存一条）';
          return tab.savedUid
            ? '这一局还没有保存；改写原案例前会先问'
            : '保存此案例到案例库（含分类）';
        }}
        onSelect={actions.setActiveQimenTabId}
        onClose={(id) => void close(id)}
        onHandedOver={actions.closeQimenTab}
        onCloseBatch={(id, mode) => void closeBatch(id, mode)}
        onMove={actions.moveQimenTab}
        floatOf={(tab) => ({
          floatId: `qimen-tab-${tab.id}`,
          title: tab.name,
          payload: {
            type: 'chart',
            group: 'qimen',
            uid: tab.id,
            title: tab.name,
            qimenTabs: [tab],
            activeQimenTabId: tab.id,
            tab,
          },
        })}
        buildMergePayload={(tab) => ({ tab: { ...tab, group: 'qimen' } })}
        onMergeIn={({ tab }, index) => {
          // The cast relies on this check: a tab of another group is ignored. `buildMergePayload`
          // adds the group on the sending side.
          if (mergeGroupOf(tab) === 'qimen') actions.insertQimenTab(tab as QimenTab, index);
        }}
        actions={
          onAdd && (
            <button
              type="button"
              className="btn-icon"
              title="添加一个奇门盘（同一时刻可并存多个）"
              aria-label="添加一个奇门盘"
              onClick={onAdd}
            >
              ＋
            </button>
          )
        }
      />
      {saving && (
        <SaveQimenCaseDialog
          tab={saving}
          onClose={() => setSavingId(null)}
          onSaved={({ uid, title, category, question }) =>
            actions.updateQimenTab(saving.id, {
              savedUid: uid,
              category,
              question,
              name: title || undefined,
            })
          }
        />
      )}
    </>
  );
}
