import { readFileSync } from 'node:fs';
import path from 'node:path';
import { type ExamAnswers, operations } from '@vondrel/bridge';
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { QUESTIONS } from '../../service/content/community/questions';
import { signIn, startForTest } from '../harness';
import { app, page as mainPage, restart, service, startForFile } from '../harness/forFile';
import { appOf } from '../harness/appState';
import { folderOfFile } from '../harness/folders';

const folder = folderOfFile();
const L1 = QUESTIONS.filter(({ level }) => level === 'L1');

/** The window that the user sees: here, or on another computer. */
let page: Page;

const countAnswered = (answers: ExamAnswers) => Object.values(answers).filter(Boolean).length;
const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
/** How many answers the service has. */
function countSaved(): number {
  const saved = service.db.prepare<[], string>('select answers from exam_attempt').pluck().get();
  return countAnswered(JSON.parse(saved ?? '{}') as ExamAnswers);
}
const exam = () => page.getByRole('dialog', { name: '初级研习者考试' });
const progress = (count: number) => exam().getByText(`已答 ${count}/${L1.length}`).waitFor();

async function openCentre(): Promise<void> {
  await (await appOf(page)).evaluate(({ actions }) => actions.setPage('certification'));
}
async function answerFrom(first: number, end: number): Promise<void> {
  for (const [i, { answer }] of L1.slice(first, end).entries()) {
    await exam()
      .getByText(`第 ${first + i + 1} 题`)
      .waitFor();
    for (const letter of answer.split(','))
      await exam()
        .getByRole('button', { name: new RegExp(`^${letter}[^O]`) })
        .click();
    if (first + i + 1 < L1.length) await button('下一题').click();
  }
}

startForFile({
  online: true,
  begin: () => signIn(mainPage, service),
  open: () => (page = mainPage),
});

test('the answers of an exam are kept when the application quits, and sent at the next start', async () => {
  await openCentre();
  await button('报名考试').first().click();
  await answerFrom(0, 3);
  await progress(3);

  await restart();
  await openCentre();
  await button('继续考试').click();
  await page
    .getByText(/^您有未完成的初级研习者考试，剩余时间00:3\d:\d\d，是否继续上次考试？$/)
    .waitFor();
  await button('确定').click();
  await progress(3);
  await expect.poll(countSaved).toBe(3);
  await exam().getByRole('button', { name: '4', exact: true }).click();
  await answerFrom(3, L1.length);
  await progress(L1.length);
});

test('an exam continues on another computer, and then in the window still open here', async () => {
  await expect.poll(countSaved).toBe(L1.length);
  const other = await startForTest({ env: service.env });
  page = await other.page();
  await signIn(page, service);
  await openCentre();
  await button('继续考试').click();
  await button('确定').click();
  await progress(L1.length);
  // Pressing a selected answer again deselects it.
  await answerFrom(0, 1);
  await button('退出考试（进度保留）').click();
  await button('确定').click();
  await expect.poll(countSaved).toBe(L1.length - 1);
  await other.quit();

  page = mainPage;
  for (let press = 0; press < 2; press++) await answerFrom(L1.length - 1, L1.length);
  await progress(L1.length - 1);
  await exam().getByRole('button', { name: '1', exact: true }).last().click();
  await answerFrom(0, 1);
  await progress(L1.length);

  // The other computer may also have handed it in.
  const refusal = '这场考试已结束';
  service.behave({ only: operations.exam.saveProgress, refusal });
  await exam()
    .getByRole('button', { name: String(L1.length), exact: true })
    .click();
  for (let press = 0; press < 2; press++) await answerFrom(L1.length - 1, L1.length);
  await exam().getByText(refusal).waitFor();
});

test('when the time is up the exam is submitted, and the certificate can be saved', async () => {
  // The exam is submitted, but the connection breaks before the reply.
  service.behave({ only: operations.exam.submit, breaks: true });
  await page.evaluate(() => {
    const now = Date.now;
    Date.now = () => now() + 3600_000;
  });
  await exam().getByText('网络异常').waitFor();
  await button('确定').click();
  service.behave({});
  await button('交卷').click();
  await button('确定').click();
  await exam().getByText('恭喜通过').waitFor();
  await exam().getByText('答对 20 / 20 题').waitFor();

  await button('查看证书').click();
  const file = path.join(folder, '证书.png');
  app.boxes.answer('saveFile', file);
  await button('保存证书图片').click();
  await expect.poll(() => app.boxes.asked.length).toBe(1);
  expect(app.boxes.asked[0]?.args[0]).toMatchObject({
    defaultPath: expect.stringMatching(/证书_初级研习者_\d+\.png$/) as string,
  });
  await button('保存证书图片').waitFor();
  const png = readFileSync(file);
  expect([png.readUInt32BE(16), png.readUInt32BE(20)]).toEqual([720, 480]);

  await button('关闭').click();
  await page.getByText('已认证', { exact: true }).waitFor();
  await page.getByText(/^初级研习者（证书号 VDL1-\d{6}）$/).waitFor();
  const mayAnswer = await page.evaluate(async () => {
    const { list } = await desk.community.listSquare({ page: 1, pageSize: 50, status: 2 });
    const paid = list.find(({ consultFee, visibility }) => consultFee && visibility === 'PUBLIC');
    return (await desk.community.detail(paid!.consultNo)).canRespond;
  });
  expect(mayAnswer).toBe(true);
});
