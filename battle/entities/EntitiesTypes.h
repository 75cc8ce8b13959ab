#pragma once

/// Makes the entities, their registry and the level's exit known to templates, trees and scripts.
void RegisterEntitiesTypes();
