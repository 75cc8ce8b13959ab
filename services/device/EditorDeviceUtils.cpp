/*
 * Answers device questions on a desktop with fixed values, log lines and an id kept in a file.
 */
#include "services/device/EditorDeviceUtils.h"

#include "engine/core/Files.h"
#include "engine/core/Guid.h"
#include "engine/core/System.h"
#include "framework/util/LoggerHelper.h"

using namespace Engine;
using namespace LumoFramework;

std::string EditorDeviceUtils::GetDeviceID() {
    const std::scoped_lock lock(m_IdLock);
    // After one file error the run stays with its substitute id, even if the file becomes usable
    // later; otherwise the id could change between two calls.
    if (!m_UnsavedId.empty())
        return m_UnsavedId;
    try {
        const std::filesystem::path file = System::PersistentFolder() / "info.txt";
        std::string id = std::filesystem::exists(file) ? ReadFile(file) : "";
        if (id.empty()) {
            id = NewGuid();
            WritePrivateFile(file, id);
        }
        return id;
    } catch (const std::system_error& error) {
        // Errors of the filesystem library derive from system_error and end here. A GUID that
        // could not be written is dropped, and another is made for the run.
        LoggerHelper::Exception(error);
        m_UnsavedId = NewGuid();
        return m_UnsavedId;
    }
}

void EditorDeviceUtils::GoRateApp(const std::string& url) {
    System::OpenUrl(url);
}

void EditorDeviceUtils::SetWifiState(bool) {
    LoggerHelper::Warning("setting wifi state==============================");
}

void EditorDeviceUtils::OpenSettingPanel() {
    LoggerHelper::Warning("Opening SettingPanel==============================");
}

void EditorDeviceUtils::RequestPermission(const std::string&) {
    LoggerHelper::Warning("Requesting Permission==============================");
}
