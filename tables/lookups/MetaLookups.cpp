/*
 * Fills the indexes of products and sounds by text. Their keys are views into the strings of the
 * rows, so they hold only while those rows stay in `m_DataList` unchanged. `Clear` on the rows
 * alone would leave them dangling.
 */
#include "tables/lookups/MetaLookups.h"

IapBusinessDataList::IapBusinessDataList(const tabtoy::RecordList<main::Iap>& records) : m_DataList(records) {
    for (const IapBusinessData& row : m_DataList.InFileOrder()) {
        // Skipping a repeated product id here keeps `m_IapList` in step with the index, which
        // would ignore the later row anyway.
        if (m_ByProduct.Find(row.IapID))
            continue;
        m_ByProduct.Add(row.IapID, row);
        m_IapList.push_back(row.IapID);
    }
}

float IapBusinessDataList::GetPrice(std::string_view productID) const {
    const IapBusinessData* row = m_ByProduct.Find(productID);
    return row ? row->Price : 0;
}

SoundBusinessDataList::SoundBusinessDataList(const tabtoy::RecordList<main::Sound>& records) : Lookup(records) {
    for (const SoundBusinessData& row : m_DataList.InFileOrder())
        m_ByName.Add(row.Name, row);
}

std::optional<SoundBusinessDataList::Row> SoundBusinessDataList::FindSound(std::string_view audioName) const {
    const SoundBusinessData* sound = Get(audioName);
    if (!sound)
        return std::nullopt;
    return Row{sound->GroupName, sound->SpatialBlend};
}
