#pragma once

#include "engine/assets/BundleFile.h"
#include "packer/Sources.h"

#include <deque>
#include <set>

namespace Packer {

/// Every asset that the sources give, with its bundle and its references, all checked.
class Catalogue {
public:
    struct Item {
        Engine::BundleEntry Entry;
        /// The bundle's file name; empty for a scene or a built-in resource.
        std::string Bundle;
        /// The source file, for errors.
        std::string Origin;
        std::vector<std::string> References;
    };

    /// Throws `Engine::ContentError` with one line for each fault, naming its file and place.
    explicit Catalogue(const Sources& sources);

    std::int32_t Version() const { return m_Version; }
    const std::deque<Item>& Items() const { return m_Items; }
    /// The assets of each bundle by their names; a bundle may be empty.
    const std::map<std::string, std::map<std::string, const Item*>>& Bundles() const { return m_Bundles; }
    /// All but the scripts, which are found by their paths and may share names.
    const std::map<std::string, const Item*>& ByViewName() const { return m_ByViewName; }

private:
    void Read(const std::filesystem::path& place, const Sources::File& file);
    void ReadBundled(const std::filesystem::path& inBundles, const Sources::File& file);
    void ReadAsset(const std::filesystem::path& name, const std::string& bundle, const Sources::File& file);
    void AddText(std::string viewName, std::string bytes, std::string bundle, std::string origin);
    void Add(Item item);
    void AddAtlases();
    void AddMaps();
    void CheckReferences(const Item& item, std::set<const Item*>& checked, std::vector<const Item*>& trail);
    /// Runs `work`, and notes its exception as a fault of that file.
    template <class Work>
    void Try(const std::string& origin, Work&& work);

    std::int32_t m_Version = 1;
    std::deque<Item> m_Items;
    std::map<std::string, std::map<std::string, const Item*>> m_Bundles;
    std::map<std::string, const Item*> m_ByViewName;
    /// The view names in each atlas folder, by the folder's place below "bundles".
    std::map<std::filesystem::path, std::vector<std::string>> m_AtlasFolders;
    std::vector<std::string> m_Faults;
};

} // namespace Packer
