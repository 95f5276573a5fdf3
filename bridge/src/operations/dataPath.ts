import { request } from '../declare';
import type {
  ChooseDataPathAnswer,
  DataPathAnswer,
  ResetDataPathAnswer,
} from '../records/dataPath';

export const dataPath = {
  getDataPath: request<[], DataPathAnswer>(),
  chooseDataPath: request<[], ChooseDataPathAnswer>(),
  /** What the chosen file brought along counts from now on. */
  allowPermissions: request<[], void>(),
  resetDataPath: request<[], ResetDataPathAnswer>(),
};
