import { type LogCategory, logCategories } from './logCategories';
import { Logger, type LogLevel, type LogOutput, logLevels } from './logger';

type LogConfiguration = Partial<Record<LogCategory, LogLevel>>;

const isCategory = (name: string): name is LogCategory => logCategories.some((category) => category === name);
const isLevel = (name: unknown): name is LogLevel => typeof name === 'string' && name in logLevels;

/** Reads `log_config.json`. Unknown categories and levels are ignored. */
export function readLogConfiguration(json: unknown): LogConfiguration {
  const entries = typeof json === 'object' && json !== null ? Object.entries(json) : [];
  return Object.fromEntries(entries.filter(([name, level]) => isCategory(name) && isLevel(level)));
}

/** One logger per category. */
export class Loggers {
  readonly #loggers = new Map<LogCategory, Logger>();
  readonly #configuration: LogConfiguration;
  readonly #outputs: LogOutput[];

  constructor(configuration: LogConfiguration, outputs: readonly LogOutput[]) {
    this.#configuration = configuration;
    this.#outputs = [...outputs];
  }

  get(category: LogCategory): Logger {
    let logger = this.#loggers.get(category);
    if (!logger) {
      const level = this.#configuration[category] ?? this.#configuration.common ?? 'extended';
      logger = new Logger(category, level, this.#outputs);
      this.#loggers.set(category, logger);
    }
    return logger;
  }

  /** For outputs that need other services first. */
  addOutput(output: LogOutput): void {
    this.#outputs.push(output);
  }
}
