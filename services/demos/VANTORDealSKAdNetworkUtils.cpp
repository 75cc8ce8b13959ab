/*
 * Finds a network's property list by the enumerator's value, reads it with pugixml and merges its
 * ids into the caller's set, which stays unchanged on failure.
 */
#include "services/demos/VANTORDealSKAdNetworkUtils.h"

#include "engine/core/Log.h"
#include "engine/core/System.h"
#include "services/ServiceSupport.h"

#include <pugixml.hpp>

#include <array>

using namespace Engine;

void VANTORDealSKAdNetworkUtils::loadSKAdNetWorkFormXml(std::set<std::string>& ids, Network network) {
    // Must keep the order of Network, whose value is the index: Tapjoy, 6, leads to
    // "Tapjoyskadnetworks.plist.xml".
    constexpr std::array FileStems{"Facebook",   "Admob",     "AppLovin",  "Ironsource", "Motor",
                                   "Chartboost", "Tapjoy",    "Vungle",    "Adcolony",   "Mopub",
                                   "Pangle",     "Mintegral", "Arlington", "Fyber"};
    const auto index = static_cast<std::size_t>(network);
    if (index >= FileStems.size())
        return Log::Error("Unknown ad network: please check that the SKAdNetwork files exist");

    const std::filesystem::path file =
        System::DataFolder() / "VANTOR/Configs/iOS" / (std::string(FileStems[index]) + "skadnetworks.plist.xml");
    pugi::xml_document document;
    if (!document.load_file(file.c_str()) || !document.child("plist"))
        return Log::Error("Parsing the SKAdNetwork file failed: " + file.string());
    // Takes the strings of dictionaries directly inside the top array. Lowering the case before
    // the insertion lets the set merge ids that differ only in case.
    for (const pugi::xpath_node& found : document.select_nodes("/plist/array/dict/string"))
        if (const std::string id = found.node().text().get(); !id.empty())
            ids.insert(Services::InLowerCase(id));
}
