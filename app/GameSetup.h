#pragma once

#include <string>

/// Makes every class of the game known by name.
void RegisterGameTypes();

/// Sends the version check, the downloads and the login to the stand-in server at `url` ("http://127.0.0.1:18700"), in
/// place of the deployment's servers.
void UseServer(const std::string& url);
