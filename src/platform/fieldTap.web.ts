export const ON_TAP = 'onClick';
