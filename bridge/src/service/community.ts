/*
 * Declares the upload of one image as a form, answered by its `url`.
 */
import { record, words } from '../forms';
import { serviceCall } from './declare';
import type { FormFile } from './declare';

export const community = {
  uploadImage: serviceCall<FormFile>('POST /study/consultation/uploadImage').answers(
    record({ url: words }),
  ),
};
