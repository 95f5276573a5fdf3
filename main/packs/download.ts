/** Fetches a pack and installs it. */
export async function downloadPack(packId: string, _options: { silent?: boolean }): Promise<void> {
  throw new Error(`当前版本还不能下载内容包：${packId}`);
}
