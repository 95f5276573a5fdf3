import { LunarUtil } from '@vondrel/engine';

const WUXING_COLOR: Readonly<Record<string, string>> = {
  金: 'var(--wuxing-jin)',
  木: 'var(--wuxing-mu)',
  水: 'var(--wuxing-shui)',
  火: 'var(--wuxing-huo)',
  土: 'var(--wuxing-tu)',
};

/** The element of a stem or of a branch. */
export const wuxingOf = (ganOrZhi: string): string | undefined =>
  LunarUtil.WU_XING_GAN.get(ganOrZhi) ?? LunarUtil.WU_XING_ZHI.get(ganOrZhi);

/** The skin's colour of an element; nothing for any other text. */
export function wuxingColorOf(wx: string | null | undefined): string | undefined {
  return WUXING_COLOR[wx ?? ''];
}

/** The skin's colour of an element; that of secondary texts for anything else. */
export function wuxingColorVar(wx: string | null | undefined): string {
  return wuxingColorOf(wx) ?? 'var(--text-2)';
}

/** The colour of a stem's element; nothing for a text that is no stem. */
export function ganColorVar(gan: unknown): string | undefined {
  return typeof gan === 'string' ? wuxingColorOf(LunarUtil.WU_XING_GAN.get(gan.trim())) : undefined;
}
