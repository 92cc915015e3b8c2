import { makeAutoObservable, observableRef } from 'mobx';
import './theme.css';
import { type Brand, brandOf, ownBrand } from './brands';
import { tokens } from './tokens';

export interface Appearance {
  /** Light, if neither the user nor the phone has a say. */
  brightness?: 'light' | 'dark';
  accent?: string;
  partnerId?: string;
  isPartner?: boolean;
  cabinet: 'old' | 'new';
  phoneScale: number;
  textScale: number;
}

/** What the app looks like. Styles follow by custom properties, so a change draws no view anew. */
export class Theme {
  isDark = false;
  brand: Brand = ownBrand;

  constructor() {
    makeAutoObservable(this, { brand: observableRef });
  }

  apply({ brightness, partnerId, isPartner, ...look }: Appearance): void {
    this.isDark = brightness === 'dark';
    this.brand = brandOf(partnerId, isPartner);
    const root = document.documentElement;
    root.dataset.brightness = this.isDark ? 'dark' : 'light';
    const properties = tokens({ ...look, isDark: this.isDark, brand: this.brand });
    for (const [name, value] of Object.entries(properties)) root.style.setProperty(name, value);
  }
}
