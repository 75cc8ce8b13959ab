#pragma once

#include <set>
#include <string>

/// For the tools of an iOS build, which must list the attribution ids of every ad network that it uses.
struct VANTORDealSKAdNetworkUtils {
    enum class Network {
        Facebook,
        Admob,
        AppLovin,
        Ironsource,
        Motor,
        Chartboos,
        Tapjoy,
        Vungle,
        Adcolony,
        Mopub,
        Pangle,
        Mintegral,
        Arlington,
        Fyber
    };

    /// Adds the ids of the network's property list in the data folder, in lower case. A failure is logged.
    static void loadSKAdNetWorkFormXml(std::set<std::string>& ids, Network network);
};
