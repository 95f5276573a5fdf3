/**
 * If the connection breaks during a reply, `fetch` says only "terminated". With "network" in the
 * message the failure is recognised as one of the network.
 */
export function connectionFailure(error: Error): Error {
  if (error.message !== 'terminated') return error;
  return new Error('network: 连接中断', { cause: error.cause ?? error });
}
