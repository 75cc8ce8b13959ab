#pragma once

#include <string>
#include <string_view>

/// Small values that outlive the process, in the file "preferences" of the persistent folder. A key holds one value of
/// one kind; read as another kind it gives the fallback. Main thread only.
///
/// Changes reach the disk through `Save`, on another thread within a few seconds of frames, when the window is sent to
/// the background, and at a regular exit. A crash at any moment leaves the last saved state. A damaged file is reported
/// and set aside as "preferences.damaged", and a copy that every save leaves beside it takes its place.
namespace Engine::Preferences {

bool HasKey(std::string_view key);
void DeleteKey(std::string_view key);
void DeleteAll();

int GetInt(std::string_view key, int fallback = 0);
float GetFloat(std::string_view key, float fallback = 0);
std::string GetString(std::string_view key, std::string_view fallback = {});
void SetInt(std::string_view key, int value);
void SetFloat(std::string_view key, float value);
/// Takes any bytes.
void SetString(std::string_view key, std::string_view value);

/// Writes the changes now. On failure it logs an error and answers false; the file stays as it was, and the changes
/// wait for the next try.
bool Save();
/// Waits for a save that is under way and drops what isn't saved; the next use reads the file again.
void Reload();

} // namespace Engine::Preferences
