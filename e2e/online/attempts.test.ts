import { type ExamAnswers, operations } from '@vondrel/bridge';
import { expect, test } from 'vitest';
import type { PageKey } from '../../renderer/src/app/pageKeys';
import { changeAccount, signIn } from '../harness';
import { appOf } from '../harness/appState';
import { page, service, startForFile } from '../harness/forFile';

startForFile({ online: true });

const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
const exam = () => page.getByRole('dialog', { name: '初级研习者考试' });
const open = async (key: PageKey) =>
  (await appOf(page)).evaluate(({ actions }, next) => actions.setPage(next), key);
const answer = async (...said: string[]) => {
  for (const name of said) await button(name).first().click();
};

/** The attempts of all accounts, the latest last. */
const attempts = () =>
  service.db
    .prepare<[], { phone: string; answers: string }>(
      'select phone, answers from exam_attempt join account on account.id = accountId order by exam_attempt.id',
    )
    .all();
const countOf = (phone: string) => attempts().filter((attempt) => attempt.phone === phone).length;
/** What the service has of the first answer in the latest attempt. */
const firstAnswer = () => (JSON.parse(attempts().at(-1)!.answers) as ExamAnswers).q_1;

const letter = (name: string) => exam().getByRole('button', { name: new RegExp(`^${name}[^O]`) });
const isChosen = (name: string) => letter(name).getAttribute('aria-pressed');

async function beginExam(phone: string): Promise<void> {
  await signIn(page, service, phone);
  await open('certification');
  await button('报名考试').first().click();
  await letter('A').waitFor();
}

test('a question that stayed open costs the next account no attempt', async () => {
  await beginExam('13700000001');
  await answer('交卷', '确定', '关闭', '报名考试');
  await page.getByText('已使用1次，还剩2次机会，是否重新考试？').waitFor();
  await changeAccount(page, service, '13700000002');
  await button('确定').click();
  await page.getByText('账号已更换，没有发送').waitFor();
  expect(attempts()).toHaveLength(1);
  await button('确定').click();
});

test.each(['while the answer is awaited', 'after the answer has come'])(
  'an exam that is begun anew on two visits uses one attempt: %s',
  async (moment) => {
    const phone = moment.startsWith('while') ? '13700000003' : '13700000004';
    await beginExam(phone);
    await answer('退出考试（进度保留）', '确定');
    const held = service.hold(operations.exam.start);
    await answer('继续考试', '取消', '确定');
    await held.arrived;
    await open('home');
    await button('报名考试').first().waitFor({ state: 'detached' });
    await open('certification');
    await answer('继续考试', '取消');
    await page.getByText('确定重新开始考试吗').waitFor();
    if (moment.startsWith('after')) {
      held.release();
      await expect.poll(() => countOf(phone)).toBe(2);
    }
    await button('确定').click();
    held.release();
    await letter('A').waitFor();
    expect(countOf(phone)).toBe(2);
    await answer('退出考试（进度保留）', '确定');
  },
);

test('an answer that was changed back is handed in, although the reply to the other one was lost', async () => {
  await beginExam('13700000005');
  await letter('A').click();
  await expect.poll(firstAnswer).toBe('A');
  service.behave({ only: operations.exam.saveProgress, breaks: true });
  await letter('B').click();
  await expect.poll(firstAnswer).toBe('B');
  service.behave({});
  await letter('A').click();
  await answer('交卷', '确定');
  await page.getByText('未通过').waitFor();
  expect(firstAnswer()).toBe('A');
  await button('关闭').click();
});

test('the answer chosen last comes back although the reply to the one before was lost', async () => {
  await beginExam('13700000006');
  await letter('A').click();
  await expect.poll(firstAnswer).toBe('A');
  service.behave({ only: operations.exam.saveProgress, breaks: true });
  await letter('B').click();
  await expect.poll(firstAnswer).toBe('B');
  await letter('C').click();
  service.behave({});
  await page.reload();
  await open('certification');
  await answer('继续考试', '确定');
  await letter('A').waitFor();
  expect(await isChosen('C')).toBe('true');
});

test('no attempt is used up because the status of the last one has changed', async () => {
  const phone = '13700000007';
  await beginExam(phone);
  await answer('退出考试（进度保留）', '确定');
  await button('继续考试').waitFor();
  service.behave({ only: operations.exam.levelStatus, breaks: true });
  await answer('继续考试');
  await page.getByText('网络异常').waitFor();
  service.behave({});
  await answer('确定', '继续考试');
  await page.getByText('是否继续上次考试').waitFor();
  service.db.exec('update exam_attempt set endsAt = 0');
  await page.evaluate(() => {
    const later = Date.now() + 3600_000;
    Date.now = () => later;
  });
  await button('确定').click();
  await page.getByText('已超过限定时长，还剩2次机会，是否重新考试？').waitFor();
  expect(countOf(phone)).toBe(1);
});

test('a question whose time ran out costs the next account no attempt', async () => {
  const [phone, next] = ['13700000008', '13700000009'];
  await page.reload();
  await beginExam(phone);
  await answer('退出考试（进度保留）', '确定');
  await answer('继续考试');
  await page.getByText('是否继续上次考试').waitFor();
  await changeAccount(page, service, next);
  await page.evaluate(() => {
    const later = Date.now() + 3600_000;
    Date.now = () => later;
  });
  await button('确定').click();
  await page.getByText('账号已更换，没有发送').waitFor();
  expect(countOf(next)).toBe(0);
});
