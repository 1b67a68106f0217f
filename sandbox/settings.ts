/** What can be steered while the sandbox runs. The object is shared and changed in place. */
export interface SandboxSettings {
  seed: number;
  /** Markets stay open at nights and weekends, shares excepted. */
  alwaysOpen: boolean;
  /** Machines without touch or face get a stand-in. */
  touchSensor?: boolean;
  /** Waiting times are divided by this. */
  speed: number;
}
