/*
 * Matches stored keys to icons, for expense categories and for ways of paying. The two option
 * lists have the shape that `IconChoice` expects, and `iconOfCategory` finds the picture for a
 * category whichever set its key comes from.
 */
import {
  IconBed,
  IconBuildingBank,
  IconBuildingSkyscraper,
  IconCar,
  IconCash,
  IconCoffee,
  IconCoin,
  IconCreditCard,
  IconDots,
  IconFileText,
  IconGasStation,
  IconGift,
  IconPackage,
  IconParking,
  IconPlane,
  IconQrcode,
  IconReceipt,
  IconToolsKitchen2,
  type TablerIcon,
} from '@tabler/icons-react';

/**
 * Looked up first, with exact case: 'Fuel' is found here, while 'car' is not and goes on to the
 * options below. A key unknown to both ends at the receipt icon, as does null.
 */
const expenseCategoryIcons: Record<string, TablerIcon> = {
  Fuel: IconGasStation,
  CircleDollarSign: IconCoin,
  ParkingCircle: IconParking,
  Utensils: IconToolsKitchen2,
  Bed: IconBed,
  Package: IconPackage,
  MoreHorizontal: IconDots,
  Receipt: IconReceipt,
};

/**
 * Serves as a list to choose from and as the second place `iconOfCategory` searches, so removing
 * an entry changes categories that already use its value to the receipt icon.
 */
export const categoryIconOptions: readonly { value: string; label: string; icon: TablerIcon }[] = [
  { value: 'receipt', label: 'Recibo', icon: IconReceipt },
  { value: 'car', label: 'Carro', icon: IconCar },
  { value: 'utensils', label: 'Alimentação', icon: IconToolsKitchen2 },
  { value: 'hotel', label: 'Hotel', icon: IconBuildingSkyscraper },
  { value: 'plane', label: 'Viagem', icon: IconPlane },
  { value: 'coffee', label: 'Café', icon: IconCoffee },
  { value: 'gift', label: 'Presente', icon: IconGift },
  { value: 'file', label: 'Documento', icon: IconFileText },
  { value: 'dollar', label: 'Dinheiro', icon: IconCash },
  { value: 'other', label: 'Outro', icon: IconDots },
];

/** Shared categories name their picture by one set of keys, those of the company by the other. */
export const iconOfCategory = (key: string | null | undefined): TablerIcon =>
  expenseCategoryIcons[key ?? ''] ??
  categoryIconOptions.find(({ value }) => value === key)?.icon ??
  IconReceipt;

/**
 * The `value` is what the expense form keeps as `paymentMethod`, so changing one would leave
 * expenses with the old value without a selected button; labels can change freely.
 */
export const paymentMethodOptions: readonly { value: string; label: string; icon: TablerIcon }[] = [
  { value: 'cash', label: 'Dinheiro', icon: IconCash },
  { value: 'corporate_card', label: 'Cartão Corp.', icon: IconBuildingBank },
  { value: 'personal_card', label: 'Cartão Pessoal', icon: IconCreditCard },
  { value: 'pix', label: 'PIX', icon: IconQrcode },
];
