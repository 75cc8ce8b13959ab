#pragma once

/// Reads the data folder as the game would: the scenes and built-in resources, the built-in bundles, and those that the
/// stand-in server offers. It decodes every asset, loads the tables, compiles the scripts, follows the references of
/// References.cpp, compares the waves with their clocks, and looks for a field, a start and a door on the chapters'
/// maps. False after a fault; each is logged, beginning with its source file.
bool CheckContent();
