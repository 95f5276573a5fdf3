/*
 * Edits a new topic, paid or free, and sends it. The entries live in a draft under draftKey, and
 * the hooks for pictures and for publishing get the same key. Submitting checks the form with
 * refusalOf, then gives publish a function that builds what is sent. A problem from either step
 * lands in the refusal state, which the footer shows and, if it names a row, that row as well.
 * Closing the dialog goes through leave, except for a plain cancel.
 */
import { errMsg } from '@vondrel/bridge';
import { useState } from 'react';
import { useOnline, useReadApp } from '../../../app';
import { bornText } from '../../../archive/list/archiveItems';
import { hasPlace } from '../../../archive/person/personForm';
import { momentOfChart, storedBirth } from '../../../birth/storedBirth';
import { coinsText } from '../../../community/model/texts';
import { useDialogDraft } from '../../../lib/useDialogDraft';
import { DialogButtons } from '../../../ui/DialogButtons';
import { useDialog } from '../../../ui/DialogProvider';
import { Entries } from '../../../ui/Entries';
import { FormRow } from '../../../ui/FormRow';
import { Modal } from '../../../ui/Modal';
import { Tabs } from '../../../ui/Tabs';
import { TextArea } from '../../../ui/TextArea';
import { BountyField } from './BountyField';
import { ChartPicker } from './ChartPicker';
import {
  birthOf,
  draftOf,
  FIELD_OPTIONS,
  finalFee,
  newPost,
  type PostForm as Form,
  type Refusal,
  refusalOf,
} from './draft';
import { PictureZone } from './PictureZone';
import type { PostDialogProps } from './PostDialog';
import { ResearcherPicker } from './ResearcherPicker';
import { useChosenPerson } from './useChosenPerson';
import { MAX_IMAGES, usePictures } from './usePictures';
import { usePublishing } from './usePublishing';
import './post.css';

const MODES = [
  { key: 'PAID_CONSULT', label: '咨询（付费）' },
  { key: 'FREE_DISCUSSION', label: '免费讨论' },
] as const;

export function PostForm(props: PostDialogProps) {
  const { onClose, onPublished, initialResearcher: preset, initialChart: chart } = props;
  const { confirm } = useDialog();
  const readApp = useReadApp();
  /** The user who opened the form, even if the login expires meanwhile. */
  const [uid] = useState(() => readApp().user?.uid);
  // Keeps a separate draft for each user and each starting point: the person of the chart, else
  // the preset researcher, else neither. Opening the form from another person's chart therefore
  // doesn't bring up the text written for the first.
  const draftKey = `post ${uid} ${chart?.personUid ?? preset?.userId ?? ''}`;
  const [form, setForm, isChanged] = useDialogDraft(draftKey, () =>
    newPost({ researcher: preset, chart }),
  );
  // Takes only its first value from the draft; after that, change sets it.
  const [isTouched, setIsTouched] = useState(isChanged);
  // If the balance can't be read, only the service checks whether there are enough coins.
  const purse = useOnline(() => desk.pay.balance(), []);
  // Null, not 0, while the balance is unknown, since 0 would look like too few coins for any
  // bounty.
  const balance = purse.value?.balance ?? null;
  const [refusal, setRefusal] = useState<Refusal | null>(null);
  const [picker, setPicker] = useState<'chart' | 'researcher' | null>(null);
  const images = usePictures(draftKey);
  const { submitting, publish, mayBeOut } = usePublishing(draftKey, onPublished);
  const { mode, title, field, body, person, boardBirth, researcher } = form;
  // Switching to a free discussion hides the bounty, chart and researcher but leaves them in the
  // form, so they are back when the user returns to the paid mode.
  const isPaid = mode === 'PAID_CONSULT';
  const birth = birthOf(form);

  // Merges into the current form, not the one of this render, so two changes in quick succession
  // don't undo each other.
  const fill = (part: Partial<Form>) => setForm((now) => ({ ...now, ...part }));
  // The way for input by the user: it also marks the form as touched and clears the last refusal,
  // which may no longer hold.
  const change = (part: Partial<Form>) => {
    fill(part);
    setIsTouched(true);
    setRefusal(null);
  };

  const readAnew = useChosenPerson({
    form,
    setForm,
    chart,
    // Names no row, so the message shows in the footer alone.
    onGone: (reason) => setRefusal({ error: errMsg(reason) }),
  });

  async function submit() {
    // A picture without a url counts as still uploading, and the topic has to wait for it.
    const isUploading = images.pictures.some(({ url }) => !url);
    // A topic that may be out has been paid for, and its repeat costs nothing.
    const refused = refusalOf(form, { balance: mayBeOut ? null : balance, isUploading });
    // Set even when it is null, so that the message of an earlier try disappears.
    setRefusal(refused);
    if (refused) return;
    // Uses the same finalFee as the balance line, so a custom bounty of 150.5 is announced as 150,
    // the amount that counts.
    const price = isPaid ? `，并支付 ${coinsText(finalFee(form))}` : '';
    // The draft is built inside the callback because the picture addresses depend on the user that
    // publish passes in. A paid topic first reads its person again, so that a correction made in
    // the archive meanwhile is sent. A free discussion carries no chart and uses the form as it
    // is.
    const error = await publish(`发布话题${price}`, async (user) =>
      draftOf(isPaid ? await readAnew() : form, images.addressesFor(user), readApp().settings),
    );
    // Success needs nothing more here: usePublishing was given onPublished.
    if (!error) return;
    setRefusal({ error });
    // The coins may have been spent on another computer.
    void purse.reload();
  }
  /**
   * Escape, the close button or a click outside may be a slip, so this asks before input is lost.
   */
  async function leave() {
    // While the topic is being sent, attempts to close are ignored, just as the cancel button is
    // disabled.
    if (submitting) return;
    // Pictures are counted separately because they aren't part of the form, so adding one doesn't
    // set isTouched. If nothing would be lost, the dialog closes without a question.
    const isKept = isTouched || mayBeOut || images.pictures.length > 0;
    const question = mayBeOut
      ? '话题可能已经发布，见「我的咨询」。放弃这里填写的内容？'
      : '放弃尚未发布的内容？';
    if (!isKept || (await confirm(question, '发布话题'))) onClose();
  }
  // Gives the refusal only to the row it names, so a missing title is marked at 标题 and nowhere
  // else in the form.
  const refusedAt = (row: Refusal['row']) => (refusal?.row === row ? refusal : null);

  // The cancel button closes at once, unless the topic may already be out; then it asks like the
  // other ways to close. The note 余额不足 appears only if the bounty exceeds the balance: with 3000
  // coins, 3001 shows it and 3000 doesn't. It stays hidden for a topic that may be out, since
  // repeating that one costs nothing.
  return (
    <Modal
      title="发布话题"
      width={680}
      keepsEntries
      onClose={() => void leave()}
      footer={
        <>
          <p className="post-error" role="alert">
            {refusal?.error}
          </p>
          <DialogButtons
            ok={submitting ? '发布中…' : '发布'}
            onOk={submit}
            okDisabled={submitting}
            onCancel={mayBeOut ? () => void leave() : onClose}
            cancelDisabled={submitting}
          />
        </>
      }
    >
      <Entries isSending={submitting}>
        <div className="post">
          <div className="post-head">
            <Tabs
              label="方式"
              items={MODES}
              active={mode}
              onPick={(key) => change({ mode: key })}
            />
            {isPaid && person && (
              <p className="hint">
                已关联命盘：<span translate="no">{person.name || '（未命名）'}</span>
                {boardBirth && `，按盘上的 ${bornText(storedBirth(boardBirth))}`}
              </p>
            )}
          </div>
          <FormRow label="标题" refusal={refusedAt('title')}>
            <input
              className="field"
              aria-label="标题"
              maxLength={200}
              placeholder="一句话说清你的问题"
              value={title}
              onChange={({ target }) => change({ title: target.value })}
            />
          </FormRow>
          <div className="post-pair">
            <FormRow label="领域">
              <select
                className="field"
                aria-label="领域"
                value={field}
                onChange={({ target }) => change({ field: target.value })}
              >
                {FIELD_OPTIONS.map(({ value, label }) => (
                  <option key={value} value={value}>
                    {label}
                  </option>
                ))}
              </select>
            </FormRow>
            {isPaid && (
              <FormRow label="悬赏（Vond币）" refusal={refusedAt('fee')}>
                <BountyField form={form} onChange={change} />
              </FormRow>
            )}
          </div>
          {isPaid && (
            <div className="post-pair">
              <FormRow label="盘面（可选）">
                <button type="button" className="btn" onClick={() => setPicker('chart')}>
                  {person ? '已选命盘：' : '选择命盘'}
                  {person && <span translate="no">{person.name || '未命名'}</span>}
                </button>
                {person && (
                  <button
                    type="button"
                    className="link"
                    onClick={() => change({ person: null, boardBirth: undefined })}
                  >
                    移除
                  </button>
                )}
              </FormRow>
              <FormRow label="研习者（可选）">
                <button type="button" className="btn" onClick={() => setPicker('researcher')}>
                  {researcher ? (
                    <span translate="no">{researcher.nickname}</span>
                  ) : (
                    '广场公开（不指定）'
                  )}
                </button>
              </FormRow>
            </div>
          )}
          {isPaid && person && (
            <p className="hint">
              发布后，每位登录的用户都能看到
              {person.name ? (
                <>
                  「<span translate="no">{person.name}</span>」的全名和
                </>
              ) : (
                '这张命盘的'
              )}
              出生时间。
            </p>
          )}
          {isPaid && person && hasPlace(person) && (
            <p className="hint">
              话题不带出生地：别人看到的紫微盘按钟表时间排，可能与你的不同。请在正文里写明出生城市。
            </p>
          )}
          {isPaid && birth?.isHourUnknown && (
            <p className="hint">
              这张命盘时辰不详，别人看到的是按 {momentOfChart(birth).slice(-5)}{' '}
              排的盘，上面没有说明。请在正文里写明时辰不详。
            </p>
          )}
          <FormRow label="正文" refusal={refusedAt('body')}>
            <TextArea
              className="field"
              aria-label="正文"
              rows={9}
              maxLength={2000}
              placeholder="描述问题细节（免费讨论也请填写正文）"
              value={body}
              onChange={({ target }) => change({ body: target.value })}
            />
          </FormRow>
          <FormRow
            label={`图片（可选，最多 ${MAX_IMAGES} 张）`}
            note="支持把图片直接拖进这个区域；jpg / png / webp，单张上传前会压缩（最长边 1280、压缩后不超过 5MB）"
          >
            <PictureZone {...images} />
          </FormRow>
          {isPaid && balance !== null && (
            <p className="post-balance">
              我的余额 <b>{coinsText(balance)}</b>
              {finalFee(form) > balance && !mayBeOut && <span>余额不足</span>}
            </p>
          )}
        </div>
      </Entries>
      {picker === 'chart' && (
        <ChartPicker
          selectedUid={person?.uid}
          onPick={(chosen) => {
            // boardBirth belongs to the chart that the form was opened with. If it stayed, the
            // topic would go out with that birth instead of the chosen person's.
            change({ person: chosen, boardBirth: undefined });
            setPicker(null);
          }}
          onClose={() => setPicker(null)}
        />
      )}
      {picker === 'researcher' && (
        <ResearcherPicker
          selected={researcher}
          onPick={(chosen) => {
            change({ researcher: chosen });
            setPicker(null);
          }}
          onClose={() => setPicker(null)}
        />
      )}
    </Modal>
  );
}
