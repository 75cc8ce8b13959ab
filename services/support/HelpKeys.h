/*
 * Names the entries that support data can carry: one set for the user's metadata, one for the
 * fields of an issue. HelpManager's data provider stores values under such strings, so the text on
 * the right is what counts, and a changed text makes a different entry. The identifiers on the
 * left matter only to the code that uses them.
 */
#pragma once

#include "services/support/HelpManager.h"

/// The keys that the support team knows in a user's metadata. The game fills only `did`, the device id.
struct HelpManager::HsUserMetaDataKey {
    static constexpr char target[] = "target";
    static constexpr char aid[] = "aid";
    // GetAllMetaData puts this entry back each time it has emptied the metadata, with the answer
    // of the current device implementation.
    static constexpr char did[] = "did";
    static constexpr char user_id[] = "user_id";
    static constexpr char gamecenter_id[] = "gamecenter_id";
    // An entry of its own: a value stored under it doesn't replace the one under `did`.
    static constexpr char did2[] = "did2";
    static constexpr char uuid[] = "uuid";
    static constexpr char fid[] = "fid";
    static constexpr char install_ver[] = "install_ver";
    static constexpr char level[] = "level";
    static constexpr char is_tester[] = "is_tester";
    static constexpr char ip[] = "ip";
    static constexpr char country[] = "country";
    static constexpr char timezone[] = "timezone";
    static constexpr char max_chapter[] = "max_chapter";
    static constexpr char max_level[] = "max_level";
    static constexpr char cur_chapter[] = "cur_chapter";
    static constexpr char cur_level[] = "cur_level";
    static constexpr char play_seconds[] = "play_seconds";
    static constexpr char today_open_count[] = "today_open_count";
    static constexpr char open_count[] = "open_count";
    static constexpr char iap_succ_count[] = "iap_succ_count";
    // The issue fields spell their total "iap_total", so neither constant can stand in for the
    // other.
    static constexpr char iap_succ_total[] = "iap_succ_total";
    static constexpr char coins[] = "coins";
    static constexpr char diamonds[] = "diamonds";
    static constexpr char energy[] = "energy";
    static constexpr char install_dt[] = "install_dt";
    static constexpr char deviceclass[] = "deviceclass";
    static constexpr char user_group[] = "user_group";
    static constexpr char gdpr[] = "gdpr";
    static constexpr char levels_group[] = "levels_group";
    static constexpr char from_adp[] = "from_adp";
    static constexpr char from_app[] = "from_app";
    static constexpr char from_camp[] = "from_camp";
    static constexpr char from_creative[] = "from_creative";
};

/// The custom fields of a support issue. The game fills none.
struct HelpManager::IssuFields {
    // Same text as in the metadata, as with "max_level" and "gdpr". The two don't collide, because
    // the provider keeps metadata and issue fields in separate containers.
    static constexpr char IS_TESTER[] = "is_tester";
    // The one field here whose text is not just its identifier in lower case: it lacks the "_ID".
    static constexpr char SUPPORT_GROUP_ID[] = "support_group";
    static constexpr char MAX_LEVEL[] = "max_level";
    static constexpr char IAP_TOTAL[] = "iap_total";
    static constexpr char IAP_COUNT[] = "iap_count";
    static constexpr char GAME_PROGRESS[] = "game_progress";
    static constexpr char PLAY_DAY[] = "play_day";
    static constexpr char INSTALL_DATE[] = "install_date";
    static constexpr char GDPR[] = "gdpr";
    static constexpr char INSTALL_DURATION[] = "install_duration";
};
