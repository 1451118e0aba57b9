/*
 * Passes the definition of a picture or file field through fillSettings with `multiple: true`
 * before the base constructor copies it.
 */
import type { CoreContext } from '../../context.ts'
import { fillSettings } from '../typeSettings.ts'
import { ComponentModel } from './model.ts'
import type { Component } from '../types.ts'

/** Pictures and files. */
export class FileComponentModel extends ComponentModel<'IMAGE' | 'FILE'> {
  constructor(definition: Component, context: CoreContext) {
    super(fillSettings(definition, { multiple: true }), context)
  }
}
