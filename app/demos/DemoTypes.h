#pragma once

/// The classes that only the demo scenes use.
void RegisterDemoTypes();
