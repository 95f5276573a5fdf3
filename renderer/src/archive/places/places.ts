import { cityTable } from './cityTable';

export interface City {
  /** Without the word for city. */
  city: string;
  /** Degrees east and north. */
  longitude: number;
  latitude: number;
}

/** A stored birthplace. */
export interface Place extends City {
  /** The province, then the city. */
  city: string;
}

/** Provinces and their cities in the order in which they are offered. */
export const CITIES: ReadonlyMap<string, readonly City[]> = new Map(
  cityTable
    .trim()
    .split('\n')
    .map((line) => {
      const [province = '', cities = ''] = line.split(': ');
      return [province, cities.split(', ').map(readCity)];
    }),
);

function readCity(entry: string): City {
  const [city = '', longitude, latitude] = entry.split(' ');
  return { city, longitude: Number(longitude), latitude: Number(latitude) };
}

/** 北京, not 北京北京. */
const placeName = (province: string, city: string) =>
  province === city ? province : province + city;

export function placeOf(province: string, city: string): Place | undefined {
  const found = CITIES.get(province)?.find((entry) => entry.city === city);
  return found && { ...found, city: placeName(province, city) };
}

/** 北京 has one city; empty where there are several. */
export function onlyCityOf(province: string): string {
  const [first, ...others] = CITIES.get(province) ?? [];
  return first && others.length === 0 ? first.city : '';
}

/** Where a stored birthplace stands in the table; empty texts when it does not. */
export function findPlace(text: string): { province: string; citySel: string } {
  const wanted = text.trim();
  if (placeOf(wanted, wanted)) return { province: wanted, citySel: wanted };
  for (const [province, cities] of CITIES) {
    const found = cities.find(({ city }) => wanted === province + city || wanted === city);
    if (found) return { province, citySel: found.city };
  }
  return { province: '', citySel: '' };
}
