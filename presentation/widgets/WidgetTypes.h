/*
 * Declares the one call that registers the widget types.
 */
#pragma once

void RegisterWidgetTypes();
