function polynomial(x: number, coefficients: readonly number[]): number {
  return coefficients.reduceRight((sum, coefficient) => sum * x + coefficient, 0);
}

/**
 * Seconds by which the dynamical time of the theories runs ahead of the clock, for the centuries
 * outside the tables: the usual fit to ancient eclipses (Espenak and Meeus, 2006) and the
 * long-term parabola.
 */
export function deltaT(year: number): number {
  if (year >= -500 && year < 500) {
    return polynomial(
      year / 100,
      [10583.6, -1014.41, 33.78311, -5.952053, -0.1798452, 0.022174192, 0.0090316521],
    );
  }
  if (year >= 500 && year < 1600) {
    return polynomial(
      (year - 1000) / 100,
      [1574.2, -556.01, 71.23472, 0.319781, -0.8503463, -0.005050998, 0.0083572073],
    );
  }
  return polynomial((year - 1820) / 100, [-20, 0, 32]);
}
