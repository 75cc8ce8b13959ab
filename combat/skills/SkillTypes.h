/*
 * Declares the call that registers the names of the ability types.
 */
#pragma once

void RegisterSkillTypes();
