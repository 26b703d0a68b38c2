#pragma once

#include "engine/scene/scene_object.h"

#include <filesystem>
#include <memory>
#include <string>
#include <vector>

/// Reads scenes and templates. An element is an object if it is called `object` or has an `id`; otherwise it is a component of the
/// object around it. Attributes are fields, written with or without their leading underscore.
///
///     <object id="EatTrigger" at="0,0.3,1.45" layer="CarVolume">
///         <BoxCollider isTrigger="true" size="1,0.6,0.8"/>
///         <Car_EatTrigger/>
///     </object>
///     <BoxCollider id="Wall" at="0,1,9" size="20,2,1"/>          an object with this component
///     <object id="Enemy" use="enemies/raider" at="0,0,9">        a copy of a template, with changes:
///         <Car_Enemy HP_StartPoints="50"/>                       changes its Car_Enemy; a derived class would replace it
///         <object id="Art" at="0,1,0"/>                          changes the descendant with this id
///     </object>
///
/// Lists of plain values are separated by semicolons. Nested data goes into child elements named like the field, one per list item.
/// References name an object, which is looked up below this one, then below each parent upward, then in the whole scene; `.` is the
/// object itself, and `*` fills a list with everything below it that has the right type. A reference that isn't written is set to the
/// nearest descendant named like the field.
namespace SceneReader {
/// Reads a scene and adds its root objects to `roots`, still inactive. Returns false if there is no such scene or it can't be parsed.
bool ReadScene(const std::string& name, std::vector<std::unique_ptr<SceneObject>>& roots);
/// Returns the template's root object, still inactive; null if the file is missing or can't be parsed.
std::unique_ptr<SceneObject> ReadTemplate(const std::string& path);
std::unique_ptr<SceneObject> ReadTemplateText(const std::string& text, const std::string& fileName);

/// Returns the references that were left unset since the last call, each as "file: object._field": no file sets them, and no object is
/// named like the field.
std::vector<std::string> TakeUnsetReferences();
/// Returns the errors found in files since the last call. They were also logged.
std::vector<std::string> TakeErrors();
/// Returns the names of all files in a folder of the assets and its subfolders, without extension, sorted.
std::vector<std::string> FilesBelow(const std::string& folder, const std::string& ending = ".xml");
}
