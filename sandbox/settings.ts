/** Settings that can change while the sandbox runs. The object is shared and mutated. */
export interface SandboxSettings {
  seed: number;
  /** Keeps markets open at night and on weekends, except shares. */
  alwaysOpen: boolean;
  /** Simulates a fingerprint or face sensor on machines without one. */
  touchSensor?: boolean;
  /** That sensor derives no secrets (`prf`), like those of many phones. */
  weakSensor?: boolean;
  /** Divides all delays. */
  speed: number;
}
