/** A connection that breaks within a reply says only "terminated", which nobody takes for the network. */
export function connectionFailure(error: Error): Error {
  if (error.message !== 'terminated') return error;
  return new Error('network: 连接中断', { cause: error.cause ?? error });
}
