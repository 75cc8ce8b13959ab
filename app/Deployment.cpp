/*
 * Reads the update servers and the download key from a built-in resource and copies them into the
 * static settings that the network and download code use. `Describe` ties the names in the
 * resource to the members, so a renamed field must be renamed in the resource too.
 */
#include "app/Deployment.h"

#include "engine/assets/BuiltIn.h"
#include "engine/core/Describe.h"
#include "framework/network/NetworkConst.h"
#include "framework/resources/download/DownloadPublicKey.h"

using namespace Engine;
using namespace LumoFramework;

void Deployment::Describe(TypeBuilder<Deployment>& type) {
    type.Base<Asset>()
        .Field("ResourceBase", &Deployment::ResourceBase)
        .Field("VersionCheckBase", &Deployment::VersionCheckBase)
        .Field("DebugResourceBase", &Deployment::DebugResourceBase)
        .Field("DebugVersionCheckBase", &Deployment::DebugVersionCheckBase)
        .Field("PublicKey", &Deployment::PublicKey);
}

void Deployment::Apply() {
    const auto settings = BuiltIn::Load<Deployment>("Deployment");
    if (!settings)
        throw ContentError("the built-in resource \"Deployment\" can't be read");
    // The braces fill the pair by position: the resource base first, the version check second.
    NetworkConst::ReleaseServers = {settings->ResourceBase, settings->VersionCheckBase};
    NetworkConst::DebugServers = {settings->DebugResourceBase, settings->DebugVersionCheckBase};
    DownloadPublicKey::PUB_KEY = settings->PublicKey;
}
