#pragma once

#include "protocol/Messages.h"
#include "protocol/Pay.pb.h"

/// Confirms an accepted purchase at the store and reports it; a rejected one stays open, and the player is told why.
/// What was bought is the scripts' to apply.
void TakePayVerdict(const Protocol::PayResult& verdict);
