import { errMsg } from '@vondrel/bridge';
import { useEffect, useRef, useState } from 'react';
import { useDialog } from '../../../ui/DialogProvider';
import { levelName } from '../levels';
import { drawCertificate, HEIGHT, WIDTH } from './drawCertificate';
import sealUrl from './seal.png';

interface CertViewProps {
  level: string;
  /** If the service gave no number, one is generated. */
  certNo?: string;
  nickname: string;
  onClose: () => void;
}

/** The certificate as a picture that the user can save. */
export function CertView({ level, certNo: given, nickname, onClose }: CertViewProps) {
  const { alert } = useDialog();
  const canvas = useRef<HTMLCanvasElement>(null);
  const [certNo] = useState(() => given || madeUpNumber(level));
  const [isSaving, setSaving] = useState(false);

  useEffect(() => {
    const draw = (seal?: HTMLImageElement) => {
      const pen = canvas.current?.getContext('2d');
      if (pen) drawCertificate(pen, { level, certNo, nickname, seal });
    };
    draw();
    const seal = new Image();
    seal.onload = () => draw(seal);
    seal.src = sealUrl;
    return () => {
      seal.onload = null;
    };
  }, [level, certNo, nickname]);

  async function save() {
    if (!canvas.current) return;
    setSaving(true);
    try {
      const saved = await desk.util.saveImage({
        dataUrl: canvas.current.toDataURL('image/png'),
        defaultName: `证书_${levelName(level)}_${Date.now()}.png`,
      });
      if (!saved.canceled && !saved.ok) await alert(`保存失败：${saved.error || '未知错误'}`);
    } catch (failure) {
      await alert(`保存失败：${errMsg(failure) || '未知错误'}`);
    } finally {
      setSaving(false);
    }
  }

  return (
    <section className="certificate">
      <canvas
        ref={canvas}
        width={WIDTH}
        height={HEIGHT}
        role="img"
        aria-label={`${levelName(level)}证书 ${certNo}`}
      />
      <footer>
        <button type="button" className="btn" onClick={onClose}>
          关闭
        </button>
        <button
          type="button"
          className="btn btn-primary"
          disabled={isSaving}
          onClick={() => void save()}
        >
          {isSaving ? '保存中…' : '保存证书图片'}
        </button>
      </footer>
    </section>
  );
}

function madeUpNumber(level: string): string {
  const now = new Date();
  return `VN-RC-${level}-${now.getFullYear()}-${String(now.getTime()).slice(-6)}`;
}
