import '../../styles/index.css';
import { createRoot } from 'react-dom/client';
import { AppProvider } from '../../app';
import { applyMirroredAppearance } from '../../settings/appearance';
import { DialogProvider } from '../../ui/DialogProvider';
import { TrialPage } from './TrialPage';

applyMirroredAppearance();

createRoot(document.getElementById('root')!).render(
  <DialogProvider>
    <AppProvider>
      <TrialPage />
    </AppProvider>
  </DialogProvider>,
);
