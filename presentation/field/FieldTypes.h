/*
 * Declares the one call that registers the field presentation types.
 */
#pragma once

void RegisterFieldTypes();
