import { request } from '../declare';
import type { CaptureRequest, CapturedImage, PictureRect } from '../records/capture';
import type { OkResult, SaveResult } from '../results';

/**
 * Image pixels for each CSS pixel. Boards get printed, and the screen's resolution is too low for
 * that.
 */
export const PICTURE_DENSITY = 2;

export const capture = {
  save: request<[opts: CaptureRequest], SaveResult>(),
  capture: request<[opts: PictureRect], OkResult<CapturedImage>>(),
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
