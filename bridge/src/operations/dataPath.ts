/*
 * Declares the requests that tell, choose and reset the data path.
 */
import { request } from '../declare';
import type {
  ChooseDataPathAnswer,
  DataPathAnswer,
  ResetDataPathAnswer,
} from '../records/dataPath';

/**
 * Spread last into `db`, so a name used here would replace the same name of an earlier group.
 */
export const dataPath = {
  getDataPath: request<[], DataPathAnswer>(),
  chooseDataPath: request<[], ChooseDataPathAnswer>(),
  resetDataPath: request<[], ResetDataPathAnswer>(),
};
