import { request } from '../declare';
import type {
  ChooseDataPathAnswer,
  DataPathAnswer,
  ResetDataPathAnswer,
} from '../records/dataPath';

export const dataPath = {
  getDataPath: request<[], DataPathAnswer>(),
  chooseDataPath: request<[], ChooseDataPathAnswer>(),
  /** Applies the settings of the chosen file that were held back. */
  allowPermissions: request<[], void>(),
  resetDataPath: request<[], ResetDataPathAnswer>(),
};
