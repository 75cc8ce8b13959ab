// Compiled once for each room above the shell. It only saves time: a source still includes what it uses.

#include "engine/core/Describe.h"
#include "engine/scene/SceneObject.h"
#include "framework/commands/CommandChannel.h"
#include "framework/commands/CommonSignals.h"
#include "framework/util/LoggerHelper.h"
#include "tables/lookups/Lookup.h"

#include <fmt/format.h>
#include <google/protobuf/message.h>

#include <algorithm>
#include <deque>
#include <filesystem>
#include <map>
#include <ranges>
