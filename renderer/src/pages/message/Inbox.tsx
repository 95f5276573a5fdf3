/*
 * Lists the user's messages by category and lets them open, delete or mark them as read. Opening a
 * message leads to its topic if it has one, else to a dialog with the full text. The read state is
 * kept here in advance of the service: a local set of ids covers the rows, and `useUnread` covers
 * the counts on the tabs. Deleting and marking all go to the service first and refresh the list
 * afterwards.
 */
import { errMsg, type NotificationItem } from '@vondrel/bridge';
import { useState } from 'react';
import { usePagination } from '../../app';
import { GrowingList } from '../../community/GrowingList';
import { Ago } from '../../community/Ago';
import { TopicInPlace } from '../../community/TopicInPlace';
import { quoted } from '../../lib/cutText';
import { useDialog } from '../../ui/DialogProvider';
import { Modal } from '../../ui/Modal';
import { Page } from '../../ui/Page';
import { Tabs } from '../../ui/Tabs';
import { CATS, type CategoryKey } from './kinds';
import { MessageRow } from './MessageRow';
import { topicOf } from './topicOf';
import { useUnread } from './useUnread';

/** The messages of the signed-in user. */
export function Inbox() {
  const { alert, confirm } = useDialog();
  const [category, setCategory] = useState<CategoryKey>('ALL');
  // Ids opened since this component was mounted. They make a row look read at once, without
  // loading the list again, which could cost the user their place.
  const [read, setRead] = useState<ReadonlySet<NotificationItem['id']>>(new Set());
  const [topic, setTopic] = useState('');
  const [shown, setShown] = useState<NotificationItem | null>(null);
  const rows = usePagination(
    (page, pageSize) => {
      // The 'ALL' category has the type null, which is passed on as it is. The empty object only
      // satisfies the compiler, as each key is found in `CATS`.
      const { msgType } = CATS.find(({ key }) => key === category) ?? {};
      return desk.message.list(msgType, page, pageSize);
    },
    [category],
    ({ id }) => id,
  );
  // Needs the rows as well, because it refreshes a short list when new messages arrive and reloads
  // the counts once the list can be loaded again.
  const unread = useUnread(rows);
  const isRead = ({ id, isRead: mark }: NotificationItem) => mark === 1 || read.has(id);

  // The read test guards the count: opening the same message twice must not lower it twice. A
  // failed `markRead` is ignored, so it neither interrupts reading nor takes back the local mark.
  function openMsg(message: NotificationItem) {
    if (!isRead(message)) {
      setRead(new Set(read).add(message.id));
      unread.lower(message.msgType);
      void desk.message.markRead(message.id).catch(() => {});
    }
    // An empty string means that the message has no topic. `topic` uses the same convention, so
    // going back sets it to ''.
    const consultNo = topicOf(message);
    if (consultNo) setTopic(consultNo);
    else setShown(message);
  }

  async function markAll() {
    try {
      // The service comes first: if it fails, the counts and rows stay as they are and the user
      // sees the error.
      await desk.message.markAllRead();
      unread.clear();
      rows.refresh();
    } catch (failure) {
      await alert(errMsg(failure));
    }
  }

  async function delMsg({ id, title, msgTypeDesc, content }: NotificationItem) {
    // Quotes the message in the question, so that the user can tell which one is about to go.
    // Without a title, the name of its type stands in.
    const words = quoted(`${title || msgTypeDesc} ${content}`);
    if (!(await confirm(`确定删除这条消息吗？\n\n${words}`))) return;
    try {
      await desk.message.delete(id);
      rows.refresh();
      // Asks the service for the counts instead of lowering one here, which would be wrong for a
      // message already read.
      unread.reload();
    } catch (failure) {
      await alert(errMsg(failure));
    }
  }

  // One element, placed both in the side column and in the list's header.
  const readAllButton = (
    <button type="button" className="btn btn-bare" onClick={() => void markAll()}>
      全部已读
    </button>
  );
  return (
    <>
      <TopicInPlace consultNo={topic} onBack={() => setTopic('')}>
        <Page layout="fixed" title="消息中心">
          <div className="inbox-body">
            <aside className="inbox-side">
              <Tabs
                isColumn
                label="类别"
                items={CATS.map(({ key, label, msgType }) => ({
                  key,
                  label,
                  count: msgType === null ? unread.total : unread.of(msgType),
                }))}
                active={category}
                onPick={setCategory}
              />
              {readAllButton}
            </aside>
            <div className="inbox-main">
              <header className="inbox-head">
                <p className="hint">
                  {(rows.total > 0 || rows.finished) && `共 ${rows.total} 条消息`}
                </p>
                {readAllButton}
              </header>
              <GrowingList rows={rows} empty="暂无消息" className="message-rows">
                {rows.list.map((message) => (
                  <MessageRow
                    key={message.id}
                    message={message}
                    isRead={isRead(message)}
                    onOpen={() => openMsg(message)}
                    onDelete={() => void delMsg(message)}
                  />
                ))}
              </GrowingList>
            </div>
          </div>
        </Page>
      </TopicInPlace>
      {shown && (
        <Modal
          title={shown.title || shown.msgTypeDesc}
          width={440}
          onClose={() => setShown(null)}
          footer={
            <button type="button" className="btn btn-primary" onClick={() => setShown(null)}>
              关闭
            </button>
          }
        >
          <p className="message-whole selectable">{shown.content}</p>
          <time className="hint">
            <Ago time={shown.createTime} />
          </time>
        </Modal>
      )}
    </>
  );
}
