/*
 * Turns the attribution SDK's JSON into install data in the preferences and reports it until the
 * server has answered. A result passes from DealAttributeData through Take, which reads all it
 * needs before Update stores anything, to ReportBaseData, which sends the campaign to the server
 * and further values to the analytics. The class declares no fields, so its instances share the
 * same stored values. TakeChannelAnswer marks the report as done; later results are then stored
 * but no longer sent.
 */
#include "services/analytics/QorvelAttributeBusinessData.h"

#include "engine/core/Json.h"
#include "engine/core/System.h"
#include "framework/prefs/PrefsConst.h"
#include "framework/prefs/UPlayerPrefs.h"
#include "framework/ui/LanguageManager.h"
#include "framework/util/AppConst.h"
#include "services/ServiceSupport.h"
#include "services/analytics/GameAnalyze.h"
#include "shell/session/GameClient.h"
#include "shell/session/GameMessages.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

const Value& MemberOf(const Value& object, std::string_view name) {
    // A value that isn't an object is treated like a missing member: both throw, which is how an
    // incomplete result is rejected before it is stored. The returned reference points into the
    // given object and must not outlive it.
    const Value* member = object.AsMap() ? FindEntry(*object.AsMap(), name) : nullptr;
    if (!member)
        throw std::invalid_argument(fmt::format("No member \"{0}\"", name));
    return *member;
}

std::string TextOf(const Value& object, std::string_view name) {
    return Services::TextOfJsonValue(MemberOf(object, name));
}

/// "US" of the locale "en_US"; empty when it names none.
std::string RegionName() {
    const std::string locale = System::Language();
    const std::size_t separator = locale.find('_');
    return separator == std::string::npos ? "" : locale.substr(separator + 1);
}

} // namespace

void QorvelAttributeBusinessData::DealAttributeData(const std::string& jsonAttr) {
    if (jsonAttr.empty())
        return;
    // The try spans the reporting too: if that throws, the new values are already stored, and the
    // log shows the same fixed text as for broken JSON.
    try {
        const Value result = ParseJson(jsonAttr);
        if (result.IsNone())
            return;
        Take(result);
        ReportBaseData();
    } catch (const std::exception&) {
        LoggerHelper::Exception(std::runtime_error("deal User_Attribute_Data error"));
    }
}

void QorvelAttributeBusinessData::Take(const Value& result) {
    const Value& attribution = MemberOf(result, "attribution");
    const std::string status = TextOf(attribution, "af_status");
    const std::string channel = TextOf(result, "channel");
    // For these two no source, campaign or install time is read, so the result may lack them. The
    // fixed text "campaign" is then what the server gets.
    if (status == "Organic" || status == "Error")
        return Update("", "0", "campaign", "campaign", channel, "");
    // The arguments are evaluated before the call, so a missing member throws while the old values
    // are still whole. Status "Non-organic" with source "x" and campaign "c1" stores "x", "1" and
    // "c1".
    Update(TextOf(attribution, "media_source"), "1", TextOf(attribution, "campaign"),
           TextOf(attribution, "campaign_id"), channel, TextOf(attribution, "install_time"));
}

void QorvelAttributeBusinessData::Update(std::string_view installChannel, std::string_view channelType,
                                         std::string_view campaign, std::string_view campaignID,
                                         std::string_view channel, std::string_view installTime) {
    // All six are overwritten together, so an organic result also clears the source and install
    // time of an earlier campaign.
    UPlayerPrefs::SetString(PrefsConst::User_InstallChannel, installChannel);
    UPlayerPrefs::SetString(PrefsConst::User_ChannelType, channelType);
    UPlayerPrefs::SetString(PrefsConst::User_Campaign, campaign);
    UPlayerPrefs::SetString(PrefsConst::User_CampaignID, campaignID);
    UPlayerPrefs::SetString(PrefsConst::User_Channel, channel);
    UPlayerPrefs::SetString(PrefsConst::User_Install_Time, installTime);
}

void QorvelAttributeBusinessData::ReportBaseData() const {
    // The mark is set by the server's answer, not by the sending, so an unanswered report is
    // repeated with the next result.
    if (UPlayerPrefs::GetBool(PrefsConst::User_Attribute_Reported))
        return;
    Protocol::ChannelRequest request;
    request.set_channel(Campaign()); // the server grades by campaign, whatever the field is called
    if (AppConst::DebugMode)
        LoggerHelper::LogFormat("发送渠道信息：{0}", Channel()); // "sending the channel"
    // Without a message sender the request is dropped, but the analytics below still run.
    if (GameClient::SendChannleMessage)
        GameClient::SendChannleMessage->SendMessage(request);
    LoggerHelper::Guard([this] { LogUserBase(); });
}

void QorvelAttributeBusinessData::LogUserBase() const {
    GameAnalyze::LoguserBase(System::AppIdentifier, RegionName(), System::DeviceName(), LanguageManager::LanguageType(),
                             System::SystemText(), InstallChannel(), CampaignID(), Channel());
}

void QorvelAttributeBusinessData::TakeChannelAnswer(int grade) {
    UPlayerPrefs::SetBool(PrefsConst::User_Attribute_Reported, true);
    UPlayerPrefs::SetInt(PrefsConst::User_Grade, grade);
    if (AppConst::DebugMode)
        LoggerHelper::LogFormat("收到用户分层信息：{0}", grade); // "received the user's grade"
}

std::string QorvelAttributeBusinessData::InstallChannel() const {
    return UPlayerPrefs::GetString(PrefsConst::User_InstallChannel);
}

std::string QorvelAttributeBusinessData::ChannelType() const {
    return UPlayerPrefs::GetString(PrefsConst::User_ChannelType);
}

std::string QorvelAttributeBusinessData::CampaignID() const {
    return UPlayerPrefs::GetString(PrefsConst::User_CampaignID);
}

std::string QorvelAttributeBusinessData::Campaign() const {
    return UPlayerPrefs::GetString(PrefsConst::User_Campaign);
}

std::string QorvelAttributeBusinessData::Channel() const {
    return UPlayerPrefs::GetString(PrefsConst::User_Channel);
}

std::string QorvelAttributeBusinessData::InstallTime() const {
    return UPlayerPrefs::GetString(PrefsConst::User_Install_Time);
}

int QorvelAttributeBusinessData::Grade() const {
    return UPlayerPrefs::GetInt(PrefsConst::User_Grade);
}

bool QorvelAttributeBusinessData::ChannelReported() const {
    return UPlayerPrefs::GetBool(PrefsConst::User_Channel_Reported);
}

void QorvelAttributeBusinessData::SetChannelReported(bool reported) {
    UPlayerPrefs::SetBool(PrefsConst::User_Channel_Reported, reported);
}
