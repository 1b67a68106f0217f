/** Shared by `Checkbox` and `Toggle`. `form.field(…)` provides all but the label. */
export interface ChoiceProps<Label> {
  readonly label: Label;
  readonly value: boolean;
  /** Without it the control is read-only. */
  readonly onChange?: ((value: boolean) => unknown) | undefined;
  readonly name?: string | undefined;
  readonly error?: string | undefined;
  readonly isDisabled?: boolean | undefined;
}
