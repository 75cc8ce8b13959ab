#pragma once

/// Decodes every asset of the data folder with the registered classes: the scenes and built-in resources, the built-in
/// bundles, and those that the stand-in server offers. False after a fault; each is logged with its bundle, asset,
/// object and name.
bool CheckContent();
