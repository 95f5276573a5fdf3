/*
 * Declares the request that exports a document and answers with a dialog result.
 */
import { request } from '../declare';
import type { ExportRequest, ExportedDocument } from '../records/export';
import type { DialogResult, OkResult } from '../results';

/**
 * `export` is a reserved word and can't name a constant; `operations` offers this group under that
 * name.
 */
export const exportGroup = {
  run: request<[document: ExportRequest], DialogResult<OkResult<ExportedDocument>>>(),
};
