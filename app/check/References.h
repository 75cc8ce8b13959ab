#pragma once

class ContentRows;

/// Logs an error for each reference that leads nowhere, and for each key that two rows share.
void CheckReferences(const ContentRows& rows);
