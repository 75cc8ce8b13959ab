#pragma once

#include "framework/mvc/BaseBusinessObject.h"

/// Where the install came from, under `ModelConst::QORVEL_ATTRIBUTE_DATA`. All of it lives in the preferences.
class QorvelAttributeBusinessData : public LumoFramework::BaseBusinessObject {
public:
    /// Stores the SDK's result and reports it. One that lacks something is logged, and changes nothing.
    void DealAttributeData(const std::string& jsonAttr);
    void Update(std::string_view installChannel, std::string_view channelType, std::string_view campaign,
                std::string_view campaignID, std::string_view channel, std::string_view installTime);
    /// Tells the server and the analytics, unless the server has answered once.
    void ReportBaseData() const;
    /// The server's answer to that report.
    static void TakeChannelAnswer(int grade);

    /// The ad network; empty for an organic install.
    std::string InstallChannel() const;
    /// "1" when a campaign has brought the install, else "0".
    std::string ChannelType() const;
    std::string CampaignID() const;
    std::string Campaign() const;
    /// The attribution's provider.
    std::string Channel() const;
    std::string InstallTime() const;
    int Grade() const;
    /// Not the mark of the report, which is another preference.
    bool ChannelReported() const;
    void SetChannelReported(bool reported);

private:
    void Take(const Engine::Value& result);
    void LogUserBase() const;
};
