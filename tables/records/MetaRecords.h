#pragma once

#include "tables/format/Record.h"

namespace main {
// clang-format off

/// Anything that drops or lies in the bag.
TABLE_RECORD(Item,
    (int, ID), ///< item id; an equipment item has the same id in `Equip`
    (int, Name), ///< text id of the item's name
    (int, Des),
    (std::string, Icon), ///< sprite name of the item's icon in the sprite atlases
    (int, Lv),
    (int, Quality), ///< quality grade; selects the colour and the effect of the item's display
    (int, Type),
    (int, AwardID),
    (int, TimeLimit),
    (int, TimeLimitNum),
    (std::vector<int>, TransformItem));

/// What an equipment item adds to its `Item` row.
TABLE_RECORD(Equip,
    (int, ID), ///< item id of the equipment (the same id as in `Item`)
    (int, KindID),
    (int, Lv), ///< level shown before the name of a dropped equipment item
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
    (std::string, IapID), ///< store product id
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
    /// settings of the event's mode (the open-box dungeon reads its settings from the row with `ID` 4)
    (std::vector<int>, Param1),
    (std::vector<std::string>, Param2), ///< settings as texts, as `Param1`
    (int, AimDistance),
    (int, TankNum),
    (std::vector<std::string>, PVPAtkPos),
    (std::vector<std::string>, PVPDefPos),
    (int, GoldProportion)); ///< percent step by which gold monsters split their drops; read from row 1 only

/// How a sound is played.
TABLE_RECORD(Sound,
    (int, ID),
    (int, Type),
    (std::string, Name), ///< audio name; a sound request finds its row by this text
    (std::string, GroupName), ///< name of the mixer group that plays the sound
    (float, SpatialBlend)); ///< share of positional (3D) sound, from 0 to 1, given to the audio source

/// The analytics event for an id that the server reports.
TABLE_RECORD(LogServer,
    (int, ID), ///< event id, as the game reports it
    (std::string, Info), ///< analytics event name sent for the event id
    (int, Duration),
    (int, Type),
    (int, Param));

/// A tunable constant; its reader knows which of the three values counts.
TABLE_RECORD(Global,
    (int, ID), ///< constant id
    (std::string, Type), ///< name of the constant
    (int, ValueInt), ///< value, where the constant is an integer
    (float, ValueFloat), ///< value, where the constant is a number with a fraction
    (std::string, ValueString)); ///< value, where the constant is a text or a list written as text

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
