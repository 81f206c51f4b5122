import { Manager } from './Manager';

export class BluetoothPrinterManager extends Manager {}

export const bluetoothPrinterManager = new BluetoothPrinterManager();
