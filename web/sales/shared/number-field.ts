export { NumberField } from '../../core/ui/number-field.ts';
