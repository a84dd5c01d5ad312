import { byValue, table } from "../table";

type JobStatus = Readonly<{ value: string; isReady?: true; isRunning?: true }>;

export const JOB_STATUS = table({
  WAITING: { value: "waiting" },
  PAUSE: { value: "paused" },
  READY: { value: "ready", isReady: true },
  RUNNING: { value: "running", isRunning: true },
  FAILED: { value: "failed" },
  CANCELLED: { value: "cancelled" },
  COMPLETED: { value: "completed" },
});

const STATUS_BY_VALUE = byValue<JobStatus>(JOB_STATUS);

/** The state that a job's status names. An unknown status gives an empty one, whose flags are all unset. */
export const getStatusByValue = (value: string | undefined): Partial<JobStatus> =>
  (value && STATUS_BY_VALUE[value]) || {};
