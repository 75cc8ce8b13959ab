#pragma once

#include "combat/buffs/BuffBase.h"

/// Only counts its layers, and gives way to another buff when there are enough. Values: that number, that buff.
class Buff_MarkOverlayNumToNewBuff final : public BuffBase {
public:
    static constexpr BuffEffectKind Kind = BuffEffectKind::MarkOverlayNumToNewBuff;
    std::size_t ValueCount() const override { return 2; }

private:
    void OnStart() override;
    void OnOverlay() override;
};
