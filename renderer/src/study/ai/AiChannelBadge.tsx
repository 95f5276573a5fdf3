/*
 * Draws a button that names the channel and model for the next question. With the user's own
 * provider a click opens a menu of models beneath the button; on the official channel it leads to
 * the settings page. The choice itself lives in the model object passed in, and the badge only
 * remembers where its menu is open.
 */
import { useState } from 'react';
import { CheckIcon, ChevronDown, SettingsIcon, WarningIcon } from '../../ui/icons';
import { Menu, type MenuItem } from '../../ui/Menu';
import type { AiModelChoice } from './useAiModel';
import { useSettingsLink } from './useSettingsLink';
import './badge.css';

const INCOMPLETE =
  'BYOK 通道未配置完整（缺厂商/接口地址/模型）：AI 请求会被拒绝。点击选择模型或进「设置 → AI 通道」补全，也可切回官方';
const OFFICIAL = '当前通道：官方。由官方 AI 服务编排提示词作答；';
const TO_SETTINGS = '点击进入「设置 → AI 通道」可切换为自带模型';
/** Used in floating windows, which have no settings page. */
const IN_MAIN_WINDOW = '可在主窗口的「设置 → AI 通道」切换为自带模型';

/** Shows the channel and the model for the next question. */
export function AiChannelBadge({ model }: { model: AiModelChoice }) {
  const { isByok, isIncomplete, label } = model;
  // Serves as open flag and position in one: null means closed. The rectangle is measured at the
  // click and does not follow the button afterwards.
  const [openAt, setOpenAt] = useState<DOMRect | null>(null);
  const openSettings = useSettingsLink();
  // An empty label also falls back to 'BYOK', which is why this uses || and not ??.
  const shown = isByok ? label || 'BYOK' : '官方';
  const official = OFFICIAL + (openSettings ? TO_SETTINGS : IN_MAIN_WINDOW);
  const complete = isByok ? `当前模型：${shown}（点击切换）` : official;
  return (
    <>
      <button
        type="button"
        className="link ai-channel-badge"
        data-warn={isIncomplete || undefined}
        title={isIncomplete ? INCOMPLETE : complete}
        aria-haspopup={isByok ? 'menu' : undefined}
        disabled={!isByok && !openSettings}
        onClick={({ currentTarget }) => {
          if (isByok) setOpenAt(currentTarget.getBoundingClientRect());
          else openSettings?.();
        }}
      >
        {isIncomplete ? <WarningIcon /> : <SettingsIcon />}
        <span>
          模型：{shown}
          {isIncomplete && ' 未配置'}
        </span>
        {isByok && <ChevronDown />}
      </button>
      {openAt && (
        <ModelMenu
          at={openAt}
          model={model}
          onClose={() => setOpenAt(null)}
          onSettings={openSettings}
        />
      )}
    </>
  );
}

interface ModelMenuProps {
  at: DOMRect;
  model: AiModelChoice;
  onClose: () => void;
  onSettings: (() => void) | undefined;
}

function ModelMenu({ at, model, onClose, onSettings }: ModelMenuProps) {
  // The default serves only the list. The head of the menu looks at model.providers itself:
  // undefined shows no sentence, an empty list shows the advice to add a provider.
  const { providers = [], isChosen, choose } = model;
  // Without a settings page the entries are disabled, and onClose merely fills the place of the
  // handler.
  const toSettings = { onPick: onSettings ?? onClose, disabled: !onSettings };
  const models = providers.flatMap<MenuItem>(({ id: providerId, name, baseUrl, models: own }) => {
    const group = `${name}　${baseUrl}`;
    // A provider without models still gets one entry, so that it stays visible and leads to where
    // models are added.
    if (own.length === 0) {
      return [{ group, label: '该提供方还没有模型 —— 去添加模型 ID', ...toSettings }];
    }
    // Only the first model carries the group heading. A model 'm1' named 'Fast' shows Fast with m1
    // as a tag; without a name, m1 becomes the label and the tag is left out.
    return own.map(({ id, name: called }, i) => ({
      ...(i === 0 && { group }),
      label: called || id,
      checked: isChosen(providerId, id),
      tags: (
        <>
          {called && called !== id && <small>{id}</small>}
          {isChosen(providerId, id) && <CheckIcon />}
        </>
      ),
      // Both ids are passed, so the same model id under two providers remains two separate
      // choices.
      onPick: () => void choose(providerId, id),
    }));
  });
  return (
    <Menu
      x={at.right}
      y={at.bottom + 6}
      endsAtX
      label="选择模型"
      head={
        <>
          <b>选择模型</b>
          {models.length > 0
            ? '切换后下一次提问即生效（本条对话的后续轮次也用它）'
            : model.providers &&
              '还没有配置提供方。先添加提供方、填 API 密钥，再回来在这里切换模型。'}
        </>
      }
      items={[
        ...models,
        {
          label: '配置 AI 通道…',
          hint: onSettings
            ? '增删提供方 / 填 API 密钥 / 添加模型 ID'
            : '请在主窗口的「设置 → AI 通道」里配置',
          apart: true,
          ...toSettings,
        },
      ]}
      onClose={onClose}
    />
  );
}
