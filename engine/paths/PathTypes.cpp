/*
 * Registers the five path component types in one call, so callers needn't name them.
 */
#include "engine/paths/PathTypes.h"

#include "engine/paths/LocalAvoidance.h"
#include "engine/paths/PathAgent.h"
#include "engine/paths/PathScanner.h"

namespace Engine {

void RegisterPathTypes() {
    Register<PathScanner, PathAgent, PathSeeker, PathSmoother, LocalAvoidance>();
}

} // namespace Engine
