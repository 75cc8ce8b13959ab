#pragma once

/// Makes the singletons through which the shell finds the battle, the combat rules and the services. Call it before the
/// first scene starts; a second call does nothing.
void InstallGameRooms();
