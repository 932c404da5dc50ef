#pragma once

// Windows outlive a reload, and the content that they were made of may not: their bundles are closed, and an update may
// bring another version. Such a window is made anew when it is next asked for.
namespace KeptWindows {

void NoteContent();   // at the end of a session
void CheckContent();  // at the beginning of the next one

}  // namespace KeptWindows
