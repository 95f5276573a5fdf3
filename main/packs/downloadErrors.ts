/** A failure that an immediate retry would only repeat. */
export class DownloadError extends Error {
  constructor(
    message: string,
    readonly kind: 'http' | 'verify',
    options?: ErrorOptions,
  ) {
    super(message, options);
  }
}

export class DownloadOverflowError extends DownloadError {
  constructor(received: number, declared: number) {
    super(
      `内容包下载超出声明大小（已收 ${received} 字节 / 声明 ${declared} 字节）——服务端响应异常，已中止`,
      'http',
    );
  }
}

/** The download was stopped because the pack is being deleted. */
export class DownloadStoppedError extends DownloadError {
  constructor() {
    super('内容包已卸载，下载已停止', 'http');
  }
}
