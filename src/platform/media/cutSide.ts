/** The larger side of a cut picture: enough for the widest place that one fills. */
export const CUT_SIDE = 1600
