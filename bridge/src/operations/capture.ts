import { request } from '../declare';
import type { CaptureRequest, CapturedImage, PageRect } from '../records/capture';
import type { OkResult, SaveResult } from '../results';

/** Pixels of a picture for each of the page's. Boards get printed, and a screen's own are too few for that. */
export const PICTURE_DENSITY = 2;

export const capture = {
  save: request<[opts: CaptureRequest], SaveResult>(),
  capture: request<[opts: PageRect], OkResult<CapturedImage>>(),
  saveData: request<[dataUrl: string, namePrefix?: string], SaveResult>(),
  copyImage: request<
    [dataUrl: string, website?: string],
    OkResult,
    [image: { dataUrl: string; website?: string }]
  >((dataUrl, website) => [{ dataUrl, website }]),
};

export const util = {
  saveImage: request<[payload: { dataUrl: string; defaultName?: string }], SaveResult>(),
};
