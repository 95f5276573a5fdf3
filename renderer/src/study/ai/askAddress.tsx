import type { AiProvider } from '@vondrel/bridge';
import { headOf } from '../../lib/cutText';
import { Choice } from '../../ui/Choice';
import type { DialogService } from '../../ui/dialogQueue';

/** The name may come from somebody else; a long one would hide the rest of the question. */
const LONGEST_NAME = 20;

/** Asks whether the questions to a provider, and its key, may go to its address. */
export const askAddress = (
  ask: DialogService['ask'],
  { name, baseUrl }: AiProvider,
): Promise<'look' | 'agree' | undefined> =>
  ask((onAnswer) => (
    <Choice
      title="可以发到这个地址吗？"
      onAnswer={onAnswer}
      choices={[
        { label: '先核对', value: 'look' },
        { label: '同意', value: 'agree' },
      ]}
    >
      给「{headOf(name, LONGEST_NAME)}」的提问和密钥会发到 {plainAddress(baseUrl)}
      ，你还没有同意过这个地址。
    </Choice>
  ));

/** Without a user name, which could be taken for the host: https://deepseek.com@other.example */
function plainAddress(baseUrl: string): string {
  if (!URL.canParse(baseUrl)) return baseUrl;
  const url = new URL(baseUrl);
  url.username = url.password = '';
  return url.href;
}
