import { cityTable } from './cityTable';

export interface City {
  /** The name without 市. */
  city: string;
  /** In degrees east and north. */
  longitude: number;
  latitude: number;
}

/** A stored birthplace. */
export interface Place extends City {
  /** The name of the province, followed by the city. */
  city: string;
}

/** Provinces and their cities, in the order of the form. */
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

/** For 北京, province and city have the same name, which is used only once. */
const placeName = (province: string, city: string) =>
  province === city ? province : province + city;

export function placeOf(province: string, city: string): Place | undefined {
  const found = CITIES.get(province)?.find((entry) => entry.city === city);
  return found && { ...found, city: placeName(province, city) };
}

/** The city of a province that has only one, such as 北京; else an empty text. */
export function onlyCityOf(province: string): string {
  const [first, ...others] = CITIES.get(province) ?? [];
  return first && others.length === 0 ? first.city : '';
}

/** Finds a stored birthplace in the table. Returns empty texts if it is not there. */
export function findPlace(text: string): { province: string; citySel: string } {
  const wanted = text.trim();
  if (placeOf(wanted, wanted)) return { province: wanted, citySel: wanted };
  for (const [province, cities] of CITIES) {
    const found = cities.find(({ city }) => wanted === province + city || wanted === city);
    if (found) return { province, citySel: found.city };
  }
  return { province: '', citySel: '' };
}
