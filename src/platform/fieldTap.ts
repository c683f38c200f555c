/** The property of a text field that is told of a tap, after the tap has set the caret. */
export const ON_TAP = 'onPress';
