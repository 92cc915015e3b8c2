import { makeAutoObservable, observableRef } from 'mobx';
import type { Appearance, Brand, Look } from '../../core/look';
import { brandOf, ownBrand } from './brands';
import './theme.css';
import { tokens } from './tokens';

/** The look of the app. Styles follow it through custom properties, so a change redraws no view. */
export class Theme implements Look {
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
