import { todayText } from '../../../charts/personFacts';
import { levelName } from '../levels';

export const WIDTH = 720;
export const HEIGHT = 480;

const SEAL = { size: 132, right: 64, bottom: 56, opacity: 0.9 };
/** The width inside the frame. Longer names are drawn smaller. */
const ROOM = WIDTH - 2 * 48;

const SERIF = '"PingFang SC", "Microsoft YaHei", serif';
const SANS = '"PingFang SC", "Microsoft YaHei", sans-serif';

export interface Certificate {
  level: string;
  certNo: string;
  nickname: string;
  /** Undefined until the picture has loaded. */
  seal?: CanvasImageSource;
}

/** The whole certificate, with today's date. */
export function drawCertificate(pen: CanvasRenderingContext2D, certificate: Certificate): void {
  const { level, certNo, nickname, seal } = certificate;
  const paper = pen.createLinearGradient(0, 0, 0, HEIGHT);
  paper.addColorStop(0, '#FDF3E3');
  paper.addColorStop(1, '#F7E3C6');
  pen.fillStyle = paper;
  pen.fillRect(0, 0, WIDTH, HEIGHT);

  const frame = (inset: number, lineWidth: number, opacity: number) => {
    pen.strokeStyle = '#C37043';
    pen.lineWidth = lineWidth;
    pen.globalAlpha = opacity;
    pen.strokeRect(inset, inset, WIDTH - 2 * inset, HEIGHT - 2 * inset);
    pen.globalAlpha = 1;
  };
  frame(16, 4, 1);
  frame(28, 1, 0.4);

  pen.textAlign = 'center';
  const write = (text: string, y: number, { size = 20, color = '#8B4513', isTitle = false }) => {
    const fontOf = (px: number) => `${isTitle ? 'bold ' : ''}${px}px ${isTitle ? SERIF : SANS}`;
    pen.font = fontOf(size);
    pen.font = fontOf(size * Math.min(1, ROOM / pen.measureText(text).width));
    pen.fillStyle = color;
    pen.fillText(text, WIDTH / 2, y);
  };
  write('研习者认证证书', 110, { size: 44, isTitle: true });
  write(levelName(level), 200, { size: 56, color: '#C37043', isTitle: true });
  const name = nickname || 'Vond用户';
  write(`兹证明 ${name} 通过Vondrel认证考试，特发此证。`, 280, { size: 22, color: '#5C4033' });
  write(`证书编号：${certNo}`, 340, {});
  write(`颁发日期：${todayText()}`, 375, {});
  write('Vondrel · 研习认证中心', HEIGHT - 70, {});

  if (!seal) return;
  const { size, right, bottom, opacity } = SEAL;
  pen.globalAlpha = opacity;
  pen.drawImage(seal, WIDTH - size - right, HEIGHT - size - bottom, size, size);
  pen.globalAlpha = 1;
}
