/*
 * Shows one topic with its question, answers, reply bar, chart and dialogs. `useTopic` supplies
 * `detail` and `reload`, which `useTopicActions` also receives, so the handlers below only call
 * those two and keep view state. That state is the answer being replied to, the enlarged picture,
 * the tip target and the one open dialog. `ConsultationDetail` keys `TopicPage` by `consultNo`, so
 * another topic starts with fresh state.
 */
import type { ConsultResponse, Recognition, ReportRequest } from '@vondrel/bridge';
import { useState } from 'react';
import { useApp } from '../app';
import { FailedState, LoadingState } from '../ui/EmptyState';
import { ReportModal } from './dialogs/ReportModal';
import { ReviewDialog } from './dialogs/ReviewDialog';
import { ReviewModal } from './dialogs/ReviewModal';
import { TipHistoryModal } from './dialogs/TipHistoryModal';
import { TopicChart } from './chart/TopicChart';
import { isOpenStatus } from './model/status';
import { parseImages } from './model/texts';
import { ResponseNode } from './thread/ResponseNode';
import type { TipTarget } from './thread/tipOnce';
import { TipPanel } from './thread/TipPanel';
import { Countdown } from './topic/Countdown';
import { ImageViewer } from './topic/ImageViewer';
import { Question } from './topic/Question';
import { ReplyBar } from './topic/ReplyBar';
import { replyDraftOf } from './topic/replyDraft';
import { SideCard } from './topic/SideCard';
import { useTopic } from './topic/useTopic';
import { useTopicActions } from './topic/useTopicActions';
import { RetryLine } from './RetryLine';
import { useAskLogin } from './useAskLogin';
import './topic/topic.css';

interface ConsultationDetailProps {
  consultNo: string;
  /** Returns to the list that it was opened from. */
  onBack: () => void;
}

/**
 * Taken from the bridge's own type, so the reply target, the tips dialog and the handlers follow
 * if the id changes its type there.
 */
type ResponseId = ConsultResponse['responseId'];

/**
 * One union for the dialogs, so opening one replaces another and two are never open together. The
 * 'tips' and 'report' members are spread into their modals as props, so their field names must
 * match what those modals accept. 'review' shows a review that exists, while 'reviewing' writes
 * one.
 */
type Opened =
  | { dialog: 'tips'; source: 'asker' | 'response'; responseId?: ResponseId }
  | { dialog: 'review'; item: ConsultResponse }
  | { dialog: 'reviewing'; item: ConsultResponse; recognition?: Recognition | null }
  | ({ dialog: 'report'; title: string } & Pick<ReportRequest, 'targetType' | 'targetId'>);

/** One topic of the square, in place of the list that it was opened from. */
export const ConsultationDetail = (props: ConsultationDetailProps) => (
  <TopicPage key={props.consultNo} {...props} />
);

/**
 * All hooks have to stay above the early return for a missing `detail`, because React needs the
 * same hooks in the same order on each render.
 */
function TopicPage({ consultNo, onBack }: ConsultationDetailProps) {
  const isSignedIn = useApp((app) => app.user !== null);
  // The empty string stands for a signed-out user. The same value marks the owner of `reply` and
  // is the key of `ReplyBar`, so signing in or out switches both.
  const myUserId = useApp((app) => app.user?.uid ?? '');
  const askLogin = useAskLogin();
  const { detail, askerTipTotal, error, reload, onLogin } = useTopic(consultNo);
  // This runs before the check for a missing `detail`, so the hook must cope with a topic that
  // isn't loaded yet.
  const actions = useTopicActions(consultNo, detail, reload);
  // Takes the target from the draft stored for this account and topic, so a reply begun earlier
  // points at the same answer again. Without a draft, `to` is undefined and the reply goes to the
  // topic itself.
  const replyOf = (uid: string) => ({ uid, to: replyDraftOf(uid, consultNo)?.replyTo });
  /** Each account has a reply of its own. */
  const [reply, setReply] = useState(() => replyOf(myUserId));
  // Setting state while rendering makes React drop this pass and render again at once, so the
  // former account's target never reaches the screen. `replyOf` stores the new uid, which makes
  // the condition false in the next pass and ends the loop.
  if (reply.uid !== myUserId) setReply(replyOf(myUserId));
  // Stores the current uid along with the target; with another uid, the check above would replace
  // the choice by the draft's target.
  const setRepliesTo = (to?: ResponseId) => setReply({ uid: myUserId, to });
  /** While a reply is being sent, the user may choose another answer for the next one. */
  const endReplyTo = (to?: ResponseId) =>
    setReply((now) => (now.uid === myUserId && now.to === to ? { ...now, to: undefined } : now));
  // An index into `images`. The first picture has index 0, so the viewer is tested against null
  // and not for truthiness.
  const [preview, setPreview] = useState<number | null>(null);
  // Kept apart from `opened` because the tip panel sits in the side card and may stay there while
  // a dialog is open.
  const [tipTarget, setTipTarget] = useState<TipTarget | null>(null);
  const [opened, setOpened] = useState<Opened | null>(null);
  const close = () => setOpened(null);

  // An error takes the place of the page only while there is nothing to show. Once `detail` is
  // there, an error appears as a `RetryLine` above the content instead.
  if (!detail) {
    return (
      <div className="topic">
        {error ? (
          <FailedState text={error} onRetry={reload} onLogin={onLogin}>
            <button type="button" className="btn" onClick={onBack}>
              返回广场
            </button>
          </FailedState>
        ) : (
          <LoadingState />
        )}
      </div>
    );
  }

  // A missing `isAsker` counts as false, so the handlers for accepting and reviewing answers are
  // withheld unless the bridge says that the user asked.
  const { consultation, responses = [], isAsker = false } = detail;
  const { title, status, expireTime, responseCount = 0 } = consultation;
  // Only an explicit false locks the answers; a missing value leaves them visible.
  const isLocked = detail.canViewResponses === false;
  const images = parseImages(consultation.images);
  // The target from a draft may no longer be among the answers. Then this is undefined, nothing is
  // quoted, and `onSend` passes null.
  const replyTo = responses.find(({ responseId }) => responseId === reply.to);

  // Accepting leads straight on to writing the review, with the recognition preset to 'APPROVED'.
  // If the action reports false, no dialog opens.
  async function accept(item: ConsultResponse) {
    if (!(await actions.accept(item))) return;
    // Meanwhile the user may have opened another dialog.
    setOpened((now) => now ?? { dialog: 'reviewing', item, recognition: 'APPROVED' });
  }
  // Builds the node of one top-level answer and passes undefined for whatever the user can't do
  // with it now. For example, the asker of an open topic gets `onAccept` while `isCompleted` isn't
  // 1, then `onReview` once it is 1 without a review, and `onViewReview` once there is one.
  // `onDelete` and `onReport` use the id that the node hands them, not the `responseId` of this
  // item.
  const threadOf = (item: ConsultResponse) => {
    const { responseId, nickname, tipTotal = 0, isCompleted, review } = item;
    return (
      <ResponseNode
        key={responseId}
        item={item}
        depth={0}
        myUserId={myUserId}
        upvoted={actions.hasUpvoted(responseId)}
        onReply={() => (isSignedIn ? setRepliesTo(responseId) : askLogin())}
        onTip={() => setTipTarget({ scene: 'response', responseId, nickname })}
        onAccept={isAsker && isCompleted !== 1 ? () => void accept(item) : undefined}
        onUpvote={() => void actions.upvote(item)}
        onViewTips={
          tipTotal > 0
            ? () => setOpened({ dialog: 'tips', source: 'response', responseId })
            : undefined
        }
        onReview={
          isAsker && isCompleted === 1 && !review && isOpenStatus(status)
            ? () => setOpened({ dialog: 'reviewing', item, recognition: item.recognition })
            : undefined
        }
        onViewReview={
          isCompleted === 1 && review ? () => setOpened({ dialog: 'review', item }) : undefined
        }
        onDelete={(id) => void actions.remove(id)}
        onReport={(id) =>
          setOpened({
            dialog: 'report',
            targetType: 'RESPONSE',
            targetId: String(id),
            title: '举报该回应',
          })
        }
      />
    );
  };

  // The keys below reset state on purpose: `TipPanel` starts anew for another tip target, and
  // `ReplyBar` for another account. The picture viewer also checks `images[preview]`, since a
  // reload may leave fewer pictures than the index needs.
  return (
    <div className="topic">
      <header className="topic-head">
        <button type="button" className="btn-icon" onClick={onBack}>
          ← 广场
        </button>
        <h1 title={title}>{title}</h1>
      </header>
      {isOpenStatus(status) && expireTime && <Countdown expireTime={expireTime} />}
      <div className="topic-body">
        <div className="topic-scroll">
          <div className="topic-main">
            {error && (
              <RetryLine text={`没有读到最新的内容：${error}`} onRetry={reload} onLogin={onLogin} />
            )}
            <Question
              detail={detail}
              images={images}
              onPicture={setPreview}
              onReport={
                isSignedIn && !isAsker
                  ? () =>
                      setOpened({
                        dialog: 'report',
                        targetType: 'CONSULTATION',
                        targetId: consultNo,
                        title: '举报该话题',
                      })
                  : undefined
              }
            />
            <section aria-label="回答">
              <h3 className="topic-answers">回答（{responseCount}）</h3>
              {isLocked ? (
                <p className="hint">该话题为私密话题，仅参与者可查看回答</p>
              ) : responses.length === 0 ? (
                <p className="hint">还没有回答，来抢沙发吧</p>
              ) : (
                responses.map(threadOf)
              )}
            </section>
          </div>
          <SideCard
            detail={detail}
            askerTipTotal={askerTipTotal}
            isSignedIn={isSignedIn}
            tipPanel={
              tipTarget && (
                <TipPanel
                  key={tipTarget.scene === 'response' ? tipTarget.responseId : 'asker'}
                  target={tipTarget}
                  consultNo={consultNo}
                  onClose={() => setTipTarget(null)}
                  onSuccess={reload}
                />
              )
            }
            onTips={() => setOpened({ dialog: 'tips', source: 'asker' })}
            onTipAsker={() => setTipTarget({ scene: 'asker', nickname: detail.askerNickname })}
            onClose={() => void actions.close()}
            onWithdraw={() => void actions.withdraw()}
          />
        </div>
        <TopicChart detail={detail} />
      </div>
      <ReplyBar
        key={myUserId}
        detail={detail}
        userId={myUserId}
        replyTo={replyTo}
        onClearReplyTo={() => setRepliesTo(undefined)}
        onAskLogin={askLogin}
        onSend={async (content) => {
          // Fixed before the wait, because the user may choose another answer meanwhile. If A is
          // being sent and B is chosen, `endReplyTo` is called with A, finds B and leaves it
          // alone.
          const to = replyTo?.responseId;
          const isTaken = await actions.respond(content, to ?? null);
          // After a failure the target stays, so another attempt goes to the same answer.
          if (isTaken) endReplyTo(to);
          return isTaken;
        }}
        onSentBefore={(to) => {
          // Nothing is sent through `actions` here, so this handler both ends the target and
          // reloads the topic itself.
          endReplyTo(to);
          void reload();
        }}
      />

      {preview !== null && images[preview] && (
        <ImageViewer
          images={images}
          index={preview}
          onMove={setPreview}
          onClose={() => setPreview(null)}
        />
      )}
      {opened?.dialog === 'tips' && (
        <TipHistoryModal consultNo={consultNo} {...opened} onClose={close} />
      )}
      {opened?.dialog === 'review' && <ReviewModal item={opened.item} onClose={close} />}
      {opened?.dialog === 'reviewing' && (
        <ReviewDialog
          key={opened.item.responseId}
          consultNo={consultNo}
          responseId={opened.item.responseId}
          responder={opened.item}
          recognition={opened.recognition ?? undefined}
          onClose={close}
          onDone={reload}
          onFailed={reload}
        />
      )}
      {opened?.dialog === 'report' && <ReportModal {...opened} onClose={close} />}
    </div>
  );
}
