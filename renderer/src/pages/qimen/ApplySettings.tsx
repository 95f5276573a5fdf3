import { materializeQimenConfig, sameQimenConfig } from '@vondrel/qimen';
import { type QimenTab, useActions, useApp } from '../../app';
import { useFlash } from '../../ui/useFlash';

/** 应用设置: casts an open board again by the current settings. */
export function ApplySettings({ tab }: { tab: QimenTab }) {
  const { refreshQimenConfig } = useActions();
  const isChanged = useApp(
    ({ settings, settingsReady }) =>
      settingsReady && !sameQimenConfig(tab.config, materializeQimenConfig(settings)),
  );
  const [news, flash] = useFlash(1800);
  const usual = isChanged ? '取局口径已变更，点一下套用到本盘' : '把设置里的取局口径套用到本盘';
  return (
    <span className="qm-apply" data-changed={isChanged || undefined}>
      <button
        type="button"
        className="btn btn-bare"
        aria-label={`应用设置${isChanged ? '（取局口径已变更）' : ''}：把设置里的取局口径套用到本盘`}
        onClick={() => {
          if (isChanged) refreshQimenConfig(tab.id);
          flash(isChanged ? '已按当前设置重排本盘' : '取局口径已是最新，无需应用');
        }}
      >
        应用设置
      </button>
      <span className="pop qm-apply-tip" data-news={news ? '' : undefined} role="status">
        {news || usual}
      </span>
    </span>
  );
}
