export { dateOfJulianDay, daysOfMonth, isLeapYear, julianDayNumber } from './gregorian';
export { newMoonBefore, newMoonDay } from './newMoons';
export { termMoment } from './solarTerms';
