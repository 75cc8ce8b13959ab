#pragma once

#include "protocol/Messages.h"

// The messages of a run, declared ahead. "protocol/Stage.pb.h" defines them.
namespace com::orvanta::online::message::proto {
class BattleDamageInfo;
class StageGateMonster;
class StageGateRecord;
class StageGateStore;
class StageRecord;
} // namespace com::orvanta::online::message::proto
