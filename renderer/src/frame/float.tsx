/*
 * Starts a floating window. The appearance calls run before the first render, and the `root`
 * element must already be in the document.
 */
import '../styles/index.css';
import { createRoot } from 'react-dom/client';
import { DialogProvider } from '../ui/DialogProvider';
import { applyMirroredAppearance, installFloatSettingSync } from '../settings/appearance';
import { FloatWindowPage } from './float/FloatWindowPage';

applyMirroredAppearance();
installFloatSettingSync();

createRoot(document.getElementById('root')!).render(
  <DialogProvider>
    <FloatWindowPage />
  </DialogProvider>,
);
