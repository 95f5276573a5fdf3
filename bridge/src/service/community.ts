import { serviceCall } from './declare';
import type { FormFile } from './declare';

export const community = {
  uploadImage: serviceCall<FormFile, { url?: string }>('POST /study/consultation/uploadImage'),
};
