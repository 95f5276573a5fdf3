import { request } from '../declare';

export const app = {
  getVersion: request<[], string>(),
  isPackaged: request<[], boolean>(),
};
