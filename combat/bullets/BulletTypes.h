/*
 * Declares the call that makes the bullet types known.
 */
#pragma once

void RegisterBulletTypes();
