/** Ends the process with the reason alone: whoever runs a command has no use for a stack. */
export async function orExplain(run) {
  try {
    return await run();
  } catch (error) {
    console.error(error.message);
    process.exit(1);
  }
}
