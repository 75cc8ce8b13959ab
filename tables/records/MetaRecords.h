#pragma once

#include "tables/format/Record.h"

namespace main {
// clang-format off

/// Anything that drops or lies in the bag.
TABLE_RECORD(Item,
    (int, ID), ///< shared with `Equip`, for gear
    (int, Name), ///< a language id
    (int, Des),
    (std::string, Icon), ///< an atlas sprite
    (int, Lv),
    (int, Quality), ///< rarity, which decides how it is tinted and lit
    (int, Type),
    (int, AwardID),
    (int, TimeLimit),
    (int, TimeLimitNum),
    (std::vector<int>, TransformItem));

/// What an equipment item adds to its `Item` row.
TABLE_RECORD(Equip,
    (int, ID), ///< shared with its `Item` row
    (int, KindID),
    (int, Lv), ///< prefixed to the name when it drops
    (int, Quality),
    (int, Body),
    (std::string, BaseAttr),
    (int, MainAttr),
    (int, RndAttr),
    (std::vector<int>, RndAttrCount),
    (int, MaxUpgradeLv),
    (int, SuitID),
    (std::vector<int>, SkillID),
    (std::string, CampAttr),
    (std::string, Resolve),
    (int, AwardID),
    (std::string, EvolutionNeed),
    (int, UpgradeTarget),
    (std::string, Effect));

/// A product of the app store.
TABLE_RECORD(Iap,
    (int, id),
    (std::string, Name),
    (std::string, Des),
    (std::string, IapID), ///< its name in the store
    (int, Type),
    (std::vector<std::string>, Rewards),
    (float, Price), ///< US dollars
    (int, Discount));

/// The settings of a game mode.
TABLE_RECORD(Event,
    (int, ID),
    (int, EventTitle),
    (int, Describe),
    (int, UIGameTips),
    (int, EventType),
    (int, ThreeStar),
    (int, EventUnlock),
    (std::vector<int>, EventTimes),
    (int, EventFree),
    (std::string, view),
    /// what the mode is tuned by; row 4 belongs to the open-box mode
    (std::vector<int>, Param1),
    (std::vector<std::string>, Param2), ///< the same
    (int, AimDistance),
    (int, TankNum),
    (std::vector<std::string>, PVPAtkPos),
    (std::vector<std::string>, PVPDefPos),
    (int, GoldProportion)); ///< percent step by which gold monsters split their drops; read from row 1 only

/// How a sound is played.
TABLE_RECORD(Sound,
    (int, ID),
    (int, Type),
    (std::string, Name), ///< the key that sounds are played by
    (std::string, GroupName), ///< where in the mixer it goes
    (float, SpatialBlend)); ///< 0 flat, 1 fully placed in the world

/// The analytics event for an id that the server reports.
TABLE_RECORD(LogServer,
    (int, ID), ///< what the server's data points name
    (std::string, Info), ///< what analytics calls the event
    (int, Duration),
    (int, Type),
    (int, Param));

/// A tunable constant; its reader knows which of the three values counts.
TABLE_RECORD(Global,
    (int, ID), ///< constant id
    (std::string, Type), ///< name of the constant
    (int, ValueInt), ///< value, where the constant is an integer
    (float, ValueFloat), ///< for fractional settings
    (std::string, ValueString)); ///< for texts and lists

/// A language that the game may offer.
TABLE_RECORD(LanguageBase,
    (int, ID),
    (std::string, LanguageType), ///< language name, as "English" or "ChineseSimplified"
    (int, IsUsed), ///< greater than 0: the language is offered
    (float, LineSpacing));

/// One text. A backslash and "n" stay two characters until the text is shown.
TABLE_RECORD(Language_ChineseSimplified,
    (int, ID), ///< text id
    (std::string, ChineseSimplified));

/// One text, as in `Language_ChineseSimplified`.
TABLE_RECORD(Language_English,
    (int, ID), ///< text id
    (std::string, English));

// clang-format on
} // namespace main
