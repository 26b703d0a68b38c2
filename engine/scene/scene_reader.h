#pragma once

#include "engine/scene/scene_object.h"

#include <filesystem>
#include <memory>
#include <string>
#include <vector>

/// Reads scenes and templates. An element is an object when it is called `object` or has an `id`; otherwise it is a
/// component of the object around it. Attributes are fields, found with or without their leading underscore.
///
///     <object id="EatTrigger" at="0,0.3,1.45" layer="CarVolume">
///         <BoxCollider isTrigger="true" size="1,0.6,0.8"/>
///         <Car_EatTrigger/>
///     </object>
///     <BoxCollider id="Wall" at="0,1,9" size="20,2,1"/>          an object with that component
///     <object id="Enemy" use="enemies/raider" at="0,0,9">        a copy of a template, with changes
///         <Car_Enemy HP_StartPoints="50"/>                   or a kind of Car_Enemy, which takes its place
///         <object id="Art" at="0,1,0"/>                          its own objects, however deep, are changed by their id
///     </object>
///
/// Lists of plain values are parted by semicolons; nested data stand in child elements called like the field, one for each item
/// of a list. References name an object below, else one further up and below that, else any of the scene; `.` is the object
/// itself, and a list may take all of its type with `*`. A reference that isn't written takes the nearest descendant that is
/// called like the field.
namespace SceneReader {
/// Adds held roots. False when there is no such scene or it doesn't parse.
bool ReadScene(const std::string& name, std::vector<std::unique_ptr<SceneObject>>& roots);
/// A held root, or null.
std::unique_ptr<SceneObject> ReadTemplate(const std::string& path);
std::unique_ptr<SceneObject> ReadTemplateText(const std::string& text, const std::string& fileName);

/// References that no file wrote and no descendant filled, as "file: object.Component._field", since the last call.
std::vector<std::string> TakeUnwired();
/// Mistakes found since the last call; each was also logged.
std::vector<std::string> TakeErrors();
/// The names of all files below a folder of the assets, without their ending, sorted.
std::vector<std::string> FilesBelow(const std::string& folder, const std::string& ending = ".xml");
}
