/** Runs a command. If it fails, only the message is printed, without a stack trace. */
export async function orExplain(run) {
  try {
    return await run();
  } catch (error) {
    console.error(error.message);
    process.exit(1);
  }
}
